package vn.vesk.chat.devicebridge

import android.os.Build
import android.os.ParcelFileDescriptor
import android.system.Os
import android.system.OsConstants
import java.net.InetAddress
import java.net.Socket
import javax.net.SocketFactory

private const val PATIENCE_MS = 15_000

/**
 * Makes connections that end soon after the line has died without a word: when the other side has not confirmed for 15
 * seconds what was sent. By itself the system waits a quarter of an hour, and over HTTP/2 all requests to a server wait
 * with it, even those that are sent anew. OkHttp's own pings would also end living connections, where a slow line is
 * busy.
 */
object WatchfulSockets : SocketFactory() {
  /** Of all ways to make a socket, OkHttp uses only this one. */
  override fun createSocket(): Socket {
    val socket = Socket()
    // Before Android 10, `fromSocket` hands out the socket's own descriptor, and closing that would close the socket.
    if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.Q) {
      runCatching {
        // Java has the system make the socket only when the first option is set.
        socket.keepAlive = true
        ParcelFileDescriptor.fromSocket(socket).use {
          Os.setsockoptInt(it.fileDescriptor, OsConstants.IPPROTO_TCP, OsConstants.TCP_USER_TIMEOUT, PATIENCE_MS)
        }
      }
    }
    return socket
  }

  override fun createSocket(host: String?, port: Int): Socket = getDefault().createSocket(host, port)

  override fun createSocket(host: String?, port: Int, localHost: InetAddress?, localPort: Int): Socket =
    getDefault().createSocket(host, port, localHost, localPort)

  override fun createSocket(host: InetAddress?, port: Int): Socket = getDefault().createSocket(host, port)

  override fun createSocket(address: InetAddress?, port: Int, localAddress: InetAddress?, localPort: Int): Socket =
    getDefault().createSocket(address, port, localAddress, localPort)
}
