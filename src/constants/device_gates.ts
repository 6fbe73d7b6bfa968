import {MINUTE} from './durations';
import {nameMirror} from './name_mirror';

/** After so long away from the app, or from a server, its gate asks again. */
export const PROMPT_AUTH_AFTER = 5 * MINUTE;

export const AuthenticationSource = nameMirror(['ManagedApp', 'SecurityManager']);
export type AuthenticationSource = keyof typeof AuthenticationSource;

/** Names who secures the app where neither a server nor the device's owner gives a name. */
export const DEFAULT_VENDOR = 'Tavrinelle';
