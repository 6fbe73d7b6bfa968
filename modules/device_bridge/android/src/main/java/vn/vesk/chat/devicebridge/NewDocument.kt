package vn.vesk.chat.devicebridge

import android.app.Activity
import android.content.ContentResolver
import android.content.Context
import android.content.Intent
import android.net.Uri
import android.provider.DocumentsContract
import android.provider.OpenableColumns
import android.webkit.MimeTypeMap
import expo.modules.kotlin.activityresult.AppContextActivityResultContract
import java.io.File

/** Has the user choose the place for a document of the given name, and makes it there, empty. */
object NewDocument : AppContextActivityResultContract<String, Uri?> {
  override fun createIntent(context: Context, input: String): Intent =
    Intent(Intent.ACTION_CREATE_DOCUMENT)
      .addCategory(Intent.CATEGORY_OPENABLE)
      .setType(typeOf(input))
      .putExtra(Intent.EXTRA_TITLE, input)

  override fun parseResult(input: String, resultCode: Int, intent: Intent?): Uri? =
    if (resultCode == Activity.RESULT_OK) intent?.data else null
}

/** Leaves no half of a document behind. */
fun ContentResolver.fill(document: Uri, file: File) {
  try {
    // Without the "t", a longer file that the user has chosen to replace would keep its end.
    checkNotNull(openOutputStream(document, "wt")).use { output ->
      file.inputStream().use { it.copyTo(output) }
    }
  } catch (error: Exception) {
    runCatching { DocumentsContract.deleteDocument(this, document) }
    throw error
  }
}

/** The name of what another app offers, or else one that tells its type. */
fun ContentResolver.nameOf(file: Uri): String {
  val name = runCatching {
    query(file, null, null, null, null)?.use {
      it.moveToFirst()
      it.getString(it.getColumnIndexOrThrow(OpenableColumns.DISPLAY_NAME))
    }
  }
  val extension = MimeTypeMap.getSingleton().getExtensionFromMimeType(getType(file))
  return name.getOrNull() ?: listOfNotNull("file", extension).joinToString(".")
}

private fun typeOf(name: String): String =
  MimeTypeMap.getSingleton().getMimeTypeFromExtension(File(name).extension.lowercase()) ?: "application/octet-stream"
