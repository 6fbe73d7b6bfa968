import {createContext, useContext} from 'react';

import type {FileInfo} from '@/types/file';

export type EditPost = {
  /** The attachments belong to a post that is being edited, and no draft holds them. */
  isEditMode: boolean;
  /** Gets the file's id, or its `clientId` while it has none. */
  onFileRemove?: (id: string) => void;
  updateFileCallback?: (file: FileInfo) => void;
};

export const EditPostContext = createContext<EditPost>({isEditMode: false});

export function useEditPost(): EditPost {
  return useContext(EditPostContext);
}
