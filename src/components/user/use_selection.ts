import {useState} from 'react';

/** The people picked from a list, at most `limit`. `showToast` becomes true when the limit is reached. */
export function useSelection(limit = Infinity) {
  const [selectedIds, setSelectedIds] = useState<ReadonlySet<string>>(new Set());
  const [showToast, setShowToast] = useState(false);

  function toggle(userId: string) {
    const ids = new Set(selectedIds);
    if (!ids.delete(userId) && ids.size < limit) {
      ids.add(userId);
    }
    setSelectedIds(ids);
    setShowToast(ids.size >= limit);
  }

  return {selectedIds, toggle, showToast, setShowToast};
}
