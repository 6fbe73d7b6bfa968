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
 * An inverted list is one that was turned round, and its rows again. Android tells a screen reader their order by their
 * layout, as if nothing were turned: from the newest message up. This tells it, and scrolls, as one sees the list.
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
