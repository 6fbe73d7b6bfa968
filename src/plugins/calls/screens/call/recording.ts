import type {CurrentCall} from '../../state';

/** Only the host sees that a recording is about to begin. */
export function recordingOf({recState, hostId, myUserId}: CurrentCall): 'starts' | 'runs' | undefined {
  if (!recState || recState.end_at) {
    return undefined;
  }
  if (recState.start_at) {
    return 'runs';
  }
  return recState.init_at && hostId === myUserId ? 'starts' : undefined;
}
