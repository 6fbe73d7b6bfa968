package vn.vesk.chat.devicebridge

import android.net.Uri
import android.view.KeyCharacterMap
import android.view.KeyEvent
import android.webkit.MimeTypeMap
import android.widget.EditText
import androidx.core.view.ContentInfoCompat
import androidx.core.view.ViewCompat

private val FILES = arrayOf("image/*", "video/*", "audio/*", "application/*")

/** They can be read only as long as this is kept. */
private var lastContent: ContentInfoCompat? = null

/** Hands on the files that are pasted, or come from the keyboard, as its pictures do. Texts go into the field. */
internal fun EditText.takeFiles(report: (List<Map<String, String?>>) -> Unit) =
  ViewCompat.setOnReceiveContentListener(this, FILES) { _, content ->
    val parts = content.partition { isFileOfOtherApp(it.uri) }
    parts.first?.run {
      lastContent = this
      report((0 until clip.itemCount).map { describe(clip.getItemAt(it).uri) })
    }
    parts.second
  }

/** Enter on a keyboard with keys. The one on the screen breaks the line. */
internal fun EditText.takeEnter(report: () -> Unit) =
  setOnKeyListener { _, key, event ->
    val isOnScreen = event.deviceId == KeyCharacterMap.VIRTUAL_KEYBOARD
    val isTaken = key == KeyEvent.KEYCODE_ENTER && event.hasNoModifiers() && !isOnScreen
    if (isTaken && event.action == KeyEvent.ACTION_DOWN && event.repeatCount == 0) {
      report()
    }
    isTaken
  }

/**
 * An address of our own files would be opened with our rights, whoever has put it onto the clipboard. A long text may lie
 * there as an address, too.
 */
private fun EditText.isFileOfOtherApp(file: Uri?): Boolean =
  file?.scheme == "content" &&
    !file.authority.orEmpty().contains(context.packageName, ignoreCase = true) &&
    !context.contentResolver.getType(file).orEmpty().startsWith("text/")

private fun EditText.describe(file: Uri): Map<String, String?> {
  val type = context.contentResolver.getType(file)
  val extension = MimeTypeMap.getSingleton().getExtensionFromMimeType(type)
  val name = listOfNotNull("pasted", extension).joinToString(".")
  return mapOf("uri" to file.toString(), "type" to type, "fileName" to name)
}
