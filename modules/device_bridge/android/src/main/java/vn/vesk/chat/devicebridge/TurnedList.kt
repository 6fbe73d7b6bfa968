package vn.vesk.chat.devicebridge

import android.os.Bundle
import android.view.View
import android.view.ViewGroup
import android.view.accessibility.AccessibilityEvent
import androidx.core.view.AccessibilityDelegateCompat
import androidx.core.view.accessibility.AccessibilityNodeInfoCompat
import androidx.core.view.accessibility.AccessibilityNodeInfoCompat.AccessibilityActionCompat

private val OPPOSITES = listOf(
  AccessibilityActionCompat.ACTION_SCROLL_FORWARD to AccessibilityActionCompat.ACTION_SCROLL_BACKWARD,
  AccessibilityActionCompat.ACTION_SCROLL_DOWN to AccessibilityActionCompat.ACTION_SCROLL_UP
).flatMap { (one, other) -> listOf(one.id to other, other.id to one) }.toMap()

/**
 * An inverted list is drawn upside down, and each of its rows is turned upright again. Android does not know that, so a
 * screen reader would get the rows in the wrong order, the newest message first, and scroll the wrong way. This turns
 * both round.
 */
class TurnedList(private val own: AccessibilityDelegateCompat) : AccessibilityDelegateCompat() {
  override fun onInitializeAccessibilityEvent(host: View, event: AccessibilityEvent) {
    own.onInitializeAccessibilityEvent(host, event)
  }

  override fun onInitializeAccessibilityNodeInfo(host: View, info: AccessibilityNodeInfoCompat) {
    own.onInitializeAccessibilityNodeInfo(host, info)
    val ways = info.actionList.filter { it.id in OPPOSITES }
    ways.forEach { info.removeAction(it) }
    ways.forEach { info.addAction(OPPOSITES.getValue(it.id)) }

    val parts = ArrayList<View>()
    (host as ViewGroup).addChildrenForAccessibility(parts)
    val rows = host.getChildAt(0)
    parts.forEach { info.removeChild(it) }
    parts.groupBy { rowOf(it, rows) }.values.reversed().flatten().forEach { info.addChild(it) }
  }

  override fun performAccessibilityAction(host: View, action: Int, args: Bundle?): Boolean =
    own.performAccessibilityAction(host, OPPOSITES[action]?.id ?: action, args)
}

private fun rowOf(part: View, rows: View): View? =
  generateSequence(part) { it.parent as? View }.find { it.parent === rows }
