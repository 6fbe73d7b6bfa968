import {MINUTE, SECOND} from './durations';
import {nameMirror} from './name_mirror';

export const Ringtone = nameMirror(['Calm', 'Cheerful', 'Dynamic', 'Urgent']);
export const MessageBarType = nameMirror(['CallQuality', 'Microphone']);
export const ChannelType = nameMirror(['DM', 'GM']);

/** A mean opinion score below this stands for a bad connection. */
export const mosThreshold = 3.5;

export const Calls = {
  RequiredServer: {MAJOR_VERSION: 9, MIN_VERSION: 11, PATCH_VERSION: 0},
  /** The stored configuration of the plugin is fetched again once it is this old. */
  RefreshConfigMillis: 10 * MINUTE,
  Ringtone,
  RINGTONE_DEFAULT: Ringtone.Calm,
  RING_LENGTH: 30 * SECOND,
  REACTION_TIMEOUT: 10 * SECOND,
  REACTION_LIMIT: 20,
  CAPTION_TIMEOUT: 5 * SECOND,
  /** How long a dismissed warning about the quality stays away. */
  CALL_QUALITY_RESET_MS: MINUTE,
  JOB_TYPE_RECORDING: 'recording',
  JOB_TYPE_CAPTIONING: 'captioning',
} as const;
