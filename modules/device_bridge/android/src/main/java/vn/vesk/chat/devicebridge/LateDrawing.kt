package vn.vesk.chat.devicebridge

/**
 * The PDF viewer closes a document without waiting for its thread, which may still draw a page. What that thread throws
 * then would end the app.
 */
internal fun forgiveLateDrawing() {
  val others = Thread.getDefaultUncaughtExceptionHandler()
  Thread.setDefaultUncaughtExceptionHandler { thread, error ->
    if (error !is Exception || error.stackTrace.none { it.className.endsWith(".RenderingHandler") }) {
      others?.uncaughtException(thread, error)
    }
  }
}
