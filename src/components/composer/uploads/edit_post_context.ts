import {createContext, useContext} from 'react';

import type {FileInfo} from '@/types/file';

/** Holds the attachments of a post that is being edited, in place of a draft. */
export type EditPost = {
  /** Gets the file's id, or its `clientId` while it has none. */
  onFileRemove: (id: string) => void;
  updateFileCallback: (file: FileInfo) => void;
};

export const EditPostContext = createContext<EditPost | undefined>(undefined);

export function useEditPost(): EditPost | undefined {
  return useContext(EditPostContext);
}
