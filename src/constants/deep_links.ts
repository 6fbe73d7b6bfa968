import {nameMirror} from './name_mirror';

/** The kinds of a parsed link. */
export const DeepLink = {
  ...nameMirror([
    'Channel',
    'DirectMessage',
    'GroupMessage',
    'Invalid',
    'MagicLink',
    'Permalink',
    'Server',
    'TactoraRuns',
    'TactoraRunsRetrospective',
    'Tactoras',
  ]),
  /** Stands in a link in place of a team's name. */
  Redirect: '_redirect',
} as const;

/** In the link by which Android announces a share. It leads nowhere. */
export const SHARE_LINK = '://expo-sharing';
