package vn.vesk.chat.devicebridge

import android.content.Context
import android.os.Bundle
import com.google.firebase.messaging.RemoteMessage
import expo.modules.notifications.service.ExpoFirebaseMessagingService
import org.json.JSONObject

private const val STORE = "notices"
private const val SERVERS = "servers"

/**
 * Completes a push before the library shows it, which by itself would show only a bare text. A notice must not wait for
 * JavaScript, so the app has stored beforehand how the pushes of each server are shown.
 */
class NoticeService : ExpoFirebaseMessagingService() {
  override fun onMessageReceived(message: RemoteMessage) {
    // What does not apply to a push may be missing or empty.
    val push = message.data.filterValues { it.isNotEmpty() }
    val servers = getSharedPreferences(STORE, Context.MODE_PRIVATE).getString(SERVERS, null)?.let { JSONObject(it) }
    val names = listOfNotNull(push["server_url"], push["server_id"])
    val server = names.mapNotNull { servers?.optJSONObject(it) }.firstOrNull()
    if (servers != null && server == null && names.isNotEmpty()) {
      // The user has signed out of that server, which has not heard of it.
      return
    }

    val extras = Bundle(message.toIntent().extras)
    // This mark makes the library treat the push as a notice, and ask the open app whether to show it.
    extras.putString("gcm.n.e", "1")
    // Of two notices with one tag, only the later one is left.
    extras.putString("tag", push["post_id"])
    extras.remove("categoryId")
    if (push["type"] == "clear") {
      // Without a text there is nothing to show.
      extras.remove("message")
    } else {
      extras.putString("gcm.n.title", push["channel_name"])
    }
    val texts = listOfNotNull(push["sub_type"], push["type"]).mapNotNull { server?.optJSONObject(it) }.firstOrNull()
    texts?.keys()?.forEach { extras.putString(it, texts.getString(it)) }
    if ("channel_id" !in push) {
      // A reply would have nowhere to go.
      extras.remove("categoryId")
    }
    super.onMessageReceived(RemoteMessage(extras))
  }

  companion object {
    /** `servers` is JSON: for the address and for the id of each server, the texts to write into each type of push. */
    fun setTexts(context: Context, servers: String) =
      context.getSharedPreferences(STORE, Context.MODE_PRIVATE).edit().putString(SERVERS, servers).apply()
  }
}
