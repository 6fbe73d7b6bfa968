import {PortalProvider} from '@gorhom/portal';
import {useMemo, type ReactNode} from 'react';

import {KeyboardStateProvider} from '../keyboard/provider';
import {type EditPost, EditPostContext} from './edit_post_context';

/** Stands around the screen that edits a post, so that its upload strip leaves the drafts alone. */
export function EditPostProvider({children, onFileRemove, updateFileCallback}: EditPost & {children: ReactNode}) {
  const editPost = useMemo(() => ({onFileRemove, updateFileCallback}), [onFileRemove, updateFileCallback]);
  return (
    <EditPostContext value={editPost}>
      <PortalProvider>
        <KeyboardStateProvider>{children}</KeyboardStateProvider>
      </PortalProvider>
    </EditPostContext>
  );
}
