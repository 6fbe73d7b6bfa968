package vn.vesk.chat.devicebridge

import android.app.Notification
import android.app.NotificationChannel
import android.app.NotificationManager
import android.app.PendingIntent
import android.app.Service
import android.content.Context
import android.content.Intent
import android.content.pm.ServiceInfo
import android.os.Build
import android.os.IBinder
import android.os.Process

private const val NOTICE_ID = 1

/** Keeps a call's sound and microphone alive while the app is in the background. */
class CallService : Service() {
  private var lastStartId = 0

  override fun onBind(intent: Intent?): IBinder? = null

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    if (intent == null) {
      stopSelf()
      return START_NOT_STICKY
    }
    show(notice(intent))
    lastStartId = startId
    running = this
    if (!isWanted) {
      stopSelf(startId)
    }
    return START_NOT_STICKY
  }

  override fun onDestroy() {
    running = null
  }

  /**
   * Ends the app when the user swipes it away. By itself, the system would keep an app with such a service running, and
   * the others in the call would go on hearing the user. The service must stop first. Otherwise the system would start
   * it again to repeat this call, which would end an app that was just opened.
   */
  override fun onTaskRemoved(rootIntent: Intent?) {
    stopSelf()
    Process.killProcess(Process.myPid())
  }

  private fun show(notice: Notification) {
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.R) {
      startForeground(NOTICE_ID, notice)
      return
    }
    val playback = ServiceInfo.FOREGROUND_SERVICE_TYPE_MEDIA_PLAYBACK
    try {
      startForeground(NOTICE_ID, notice, playback or ServiceInfo.FOREGROUND_SERVICE_TYPE_MICROPHONE)
    } catch (refusal: SecurityException) {
      // The user has not permitted the microphone, or had left the app before the call began.
      startForeground(NOTICE_ID, notice, playback)
    }
  }

  private fun notice(texts: Intent): Notification {
    val openApp = packageManager.getLaunchIntentForPackage(packageName)
    return builder(texts)
      .setContentTitle(texts.getStringExtra("title"))
      .setContentText(texts.getStringExtra("text"))
      .setSmallIcon(android.R.drawable.stat_sys_phone_call)
      .setContentIntent(PendingIntent.getActivity(this, 0, openApp, PendingIntent.FLAG_IMMUTABLE))
      .setOngoing(true)
      .build()
  }

  @Suppress("DEPRECATION")
  private fun builder(texts: Intent): Notification.Builder {
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.O) {
      return Notification.Builder(this)
    }
    val channel = NotificationChannel(
      texts.getStringExtra("channelId"),
      texts.getStringExtra("channelName"),
      NotificationManager.IMPORTANCE_LOW
    )
    channel.description = texts.getStringExtra("channelDescription")
    getSystemService(NotificationManager::class.java)?.createNotificationChannel(channel)
    return Notification.Builder(this, channel.id)
  }

  companion object {
    @Volatile private var isWanted = false
    @Volatile private var running: CallService? = null

    fun start(context: Context, texts: Map<String, String>) {
      isWanted = true
      val intent = Intent(context, CallService::class.java)
      texts.forEach { (name, text) -> intent.putExtra(name, text) }
      if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.O) {
        context.startForegroundService(intent)
      } else {
        context.startService(intent)
      }
    }

    /** The service ends itself: the system ends an app that stops a service before that has shown its notice. */
    fun stop() {
      isWanted = false
      running?.let { it.stopSelf(it.lastStartId) }
    }
  }
}
