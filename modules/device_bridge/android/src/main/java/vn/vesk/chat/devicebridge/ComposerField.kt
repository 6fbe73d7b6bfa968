package vn.vesk.chat.devicebridge

import android.content.ClipData
import android.view.KeyCharacterMap
import android.view.KeyEvent
import android.view.inputmethod.InputMethodManager
import android.widget.EditText
import androidx.core.view.ContentInfoCompat
import androidx.core.view.ViewCompat

private val FILES = arrayOf("image/*", "video/*", "audio/*", "application/*")

/** What keyboards have put in. Their files can be read only as long as this is kept, and it is small. */
private val received = mutableListOf<ContentInfoCompat>()

/**
 * Reports the addresses of files that are pasted or come from the keyboard, like its pictures. Texts go into the field.
 */
internal fun EditText.takeFiles(report: (List<String>) -> Unit) {
  ViewCompat.setOnReceiveContentListener(this, FILES) { _, content ->
    val parts = content.partition { isFileOfOtherApp(it) }
    parts.first?.let { files ->
      received.add(files)
      report((0 until files.clip.itemCount).map { files.clip.getItemAt(it).uri.toString() })
    }
    parts.second
  }
  // An open keyboard has not heard yet that the field takes files.
  context.getSystemService(InputMethodManager::class.java)?.restartInput(this)
}

/** Reports Enter on a keyboard with keys. The one on the screen breaks the line. */
internal fun EditText.takeEnter(report: () -> Unit) =
  setOnKeyListener { _, key, event ->
    val isOnScreen = event.deviceId == KeyCharacterMap.VIRTUAL_KEYBOARD
    val isEnter = key == KeyEvent.KEYCODE_ENTER || key == KeyEvent.KEYCODE_NUMPAD_ENTER
    val isTaken = isEnter && event.hasNoModifiers() && !isOnScreen
    if (isTaken && event.action == KeyEvent.ACTION_DOWN && event.repeatCount == 0) {
      // React Native tells of the letters before this Enter only with the next frame.
      postOnAnimation { report() }
    }
    isTaken
  }

/**
 * An address of our own files would be opened with our rights, whoever has put it onto the clipboard. A long text may
 * lie on the clipboard as an address, too.
 */
private fun EditText.isFileOfOtherApp(item: ClipData.Item): Boolean {
  val file = item.uri
  return item.text == null &&
    file?.scheme == "content" &&
    !file.authority.orEmpty().contains(context.packageName, ignoreCase = true) &&
    !context.contentResolver.getType(file).orEmpty().startsWith("text/")
}
