package vn.vesk.chat.devicebridge

import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import android.content.IntentFilter
import android.content.RestrictionsManager
import android.net.Uri
import android.os.Handler
import android.os.Looper
import android.view.View
import android.view.WindowManager
import android.widget.EditText
import androidx.core.view.AccessibilityDelegateCompat
import androidx.core.view.ViewCompat
import expo.modules.kotlin.Promise
import expo.modules.kotlin.activityresult.AppContextActivityResultLauncher
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Coroutine
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File
import kotlinx.coroutines.Dispatchers
import kotlinx.coroutines.withContext

private const val CONFIG_CHANGED = "onManagedConfigChanged"
private const val FILES_PASTED = "onFilesPasted"
private const val ENTER = "onEnter"

/** What no library gives us. Its JavaScript side is src/platform/device_bridge.ts. */
class DeviceBridgeModule : Module() {
  private val context: Context
    get() = appContext.reactContext?.applicationContext ?: throw Exceptions.ReactContextLost()

  private val restrictionsReceiver = object : BroadcastReceiver() {
    override fun onReceive(context: Context, intent: Intent) = sendEvent(CONFIG_CHANGED, managedConfig())
  }

  private var isCaptureBlocked = false

  override fun definition() = ModuleDefinition {
    Name("DeviceBridge")
    Events(CONFIG_CHANGED, FILES_PASTED, ENTER)

    OnCreate {
      forgiveLateDrawing()
      context.registerReceiver(restrictionsReceiver, IntentFilter(Intent.ACTION_APPLICATION_RESTRICTIONS_CHANGED))
    }

    OnDestroy {
      runCatching { context.unregisterReceiver(restrictionsReceiver) }
    }

    // The system may have made a new window, which allows screenshots.
    OnActivityEntersForeground { if (isCaptureBlocked) applyCaptureBlock() }

    // Expo's module for this also watches for screenshots, which Android tells the user each time from version 14 on.
    Function("blockCapture") { isBlocked: Boolean ->
      isCaptureBlocked = isBlocked
      applyCaptureBlock()
    }

    Function("getManagedConfig") { managedConfig() }

    Function("forgetLink") { forgetLink() }

    Function("getSharedText") {
      appContext.currentActivity?.intent?.getCharSequenceExtra(Intent.EXTRA_TEXT)?.toString()
    }

    Function("setNoticeTexts") { servers: String -> NoticeService.setTexts(context, servers) }

    lateinit var newDocument: AppContextActivityResultLauncher<String, Uri?>

    RegisterActivityContracts { newDocument = registerForActivityResult(NewDocument) }

    AsyncFunction("saveCopy") Coroutine { path: String ->
      val file = File(path)
      val document = newDocument.launch(file.name)
      if (document != null) {
        withContext(Dispatchers.IO) { context.contentResolver.fill(document, file) }
      }
    }

    Function("nameOf") { address: String -> context.contentResolver.nameOf(Uri.parse(address)) }

    // Expo's module takes what comes through a pipe, as from a cloud storage, for an empty file.
    AsyncFunction("copyFrom") Coroutine { address: String, path: String ->
      withContext(Dispatchers.IO) {
        checkNotNull(context.contentResolver.openInputStream(Uri.parse(address))).use { input ->
          File(path).outputStream().use { input.copyTo(it) }
        }
      }
    }

    AsyncFunction("wait") { ms: Double, promise: Promise ->
      Handler(Looper.getMainLooper()).postDelayed({ promise.resolve(null) }, ms.toLong())
    }

    AsyncFunction("startCallService") { notice: Map<String, String> -> CallService.start(context, notice) }

    AsyncFunction("stopCallService") { CallService.stop() }

    AsyncFunction("readTurnedList") { tag: Int ->
      val list = appContext.findView<View>(tag) ?: throw Exceptions.ViewNotFound(View::class.java, tag)
      val own = ViewCompat.getAccessibilityDelegate(list) ?: AccessibilityDelegateCompat()
      ViewCompat.setAccessibilityDelegate(list, TurnedList(own))
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("watchField") { tag: Int, sendsByEnter: Boolean ->
      val field = appContext.findView<EditText>(tag) ?: throw Exceptions.ViewNotFound(EditText::class.java, tag)
      field.takeFiles { addresses -> sendEvent(FILES_PASTED, mapOf("tag" to tag, "addresses" to addresses)) }
      if (sendsByEnter) {
        field.takeEnter { sendEvent(ENTER, emptyMap<String, Any>()) }
      }
    }.runOnQueue(Queues.MAIN)
  }

  private fun applyCaptureBlock() {
    val secure = WindowManager.LayoutParams.FLAG_SECURE
    appContext.currentActivity?.run {
      runOnUiThread { window.setFlags(if (isCaptureBlocked) secure else 0, secure) }
    }
  }

  private fun forgetLink() {
    // Changes only a copy, since the library for shares still reads the original.
    appContext.currentActivity?.run { intent = Intent(intent).setData(null) }
  }

  @Suppress("DEPRECATION")
  private fun managedConfig(): Map<String, String> {
    val restrictions = context.getSystemService(RestrictionsManager::class.java)?.applicationRestrictions
      ?: return emptyMap()
    return restrictions.keySet().associateWith { restrictions.get(it)?.toString().orEmpty() }
  }
}
