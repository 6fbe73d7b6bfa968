import {useMemo} from 'react';

import type {DraftPlace} from '@/actions/local/draft_change';
import type {ScreenName} from '@/constants/screens';
import type {DraftModel} from '@/database/models/draft';
import type {FileInfo} from '@/types/file';
import {withMentionPicks} from '@/utils/marked_text';

import {DraftInput} from './draft_input';
import type {NewThread} from './send/send_message';
import type {SendSettings} from './send/settings';
import {useHandleSendMessage} from './send/use_handle_send_message';
import {useAddFiles} from './use_add_files';
import type {DraftText} from './use_draft_text';

export type DraftHandlerProps = {
  place: DraftPlace;
  draft: DraftModel | undefined;
  text: DraftText;
  settings: SendSettings;
  canShowPostPriority?: boolean;
  location: ScreenName;
  newThread?: NewThread;
  setIsFocused: (isFocused: boolean) => void;
  updatePostInputTop: (top: number) => void;
  testID: string;
};

const NO_FILES: FileInfo[] = [];

/** Joins the composer's body to its draft: what is attached to it, and how it is sent. */
export function DraftHandler({draft, newThread, ...props}: DraftHandlerProps) {
  const {place, text, settings} = props;
  const stored = draft?.metadata;
  const metadata = useMemo(() => withMentionPicks(stored, text.picks), [stored, text.picks]);
  const message = {message: text.value, files: draft?.files ?? NO_FILES, metadata};
  const attaching = useAddFiles(place, message.files);

  const sending = useHandleSendMessage({
    place,
    draft: message,
    settings,
    newThread,
  });

  return <DraftInput {...props} {...attaching} {...sending} files={message.files} metadata={message.metadata} />;
}
