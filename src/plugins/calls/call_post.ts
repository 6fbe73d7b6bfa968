import {defineMessages, type MessageDescriptor} from 'react-intl';

import {propsOf} from '@/utils/post';
import {ensureNumber, ensureString, isRecord, isRecordOf, isStringArray} from '@/utils/type_tests';

type CallJobMetadata = {file_id: string; post_id: string; tr_id?: string; rec_id?: string};

/** The props of the message about a call. */
type CallPostProps = {
  title: string;
  start_at: number;
  /** 0 while the call goes on. */
  end_at: number;
  /** The keys are the ids of the jobs. */
  recordings: Record<string, CallJobMetadata>;
  transcriptions: Record<string, CallJobMetadata>;
  participants: string[];
};

export const callHeadlines = defineMessages({
  started: {id: 'mobile.calls_started_call', defaultMessage: 'Call started'},
  ended: {id: 'mobile.calls_call_ended', defaultMessage: 'Call ended'},
});

/** Replaces the server's own text, which is English and says that the call has started even after it has ended. */
export function callHeadlineOf(post: Parameters<typeof propsOf>[0]): MessageDescriptor {
  return isCallOver(getCallPropsFromPost(post)) ? callHeadlines.ended : callHeadlines.started;
}

export function isCallOver({start_at, end_at}: Pick<CallPostProps, 'start_at' | 'end_at'>): boolean {
  return start_at > 0 && end_at > 0;
}

/** Any bot can post such a message, so a malformed prop counts as missing. */
export function getCallPropsFromPost(post: Parameters<typeof propsOf>[0]): CallPostProps {
  const {title, start_at, end_at, recordings, transcriptions, participants}: Record<string, unknown> = propsOf(post);
  return {
    title: ensureString(title),
    start_at: ensureNumber(start_at),
    end_at: ensureNumber(end_at),
    recordings: isRecordOf(recordings, isCallJobMetadata) ? recordings : {},
    transcriptions: isRecordOf(transcriptions, isCallJobMetadata) ? transcriptions : {},
    participants: isStringArray(participants) ? participants : [],
  };
}

function isCallJobMetadata(value: unknown): value is CallJobMetadata {
  return isRecord(value) && typeof value.file_id === 'string' && typeof value.post_id === 'string';
}
