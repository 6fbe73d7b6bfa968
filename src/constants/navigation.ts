import {nameMirror} from './name_mirror';

/** Events; their payloads stand in `AppEvents`. */
export const Navigation = nameMirror(['NAVIGATE_TO_TAB', 'NAVIGATION_HOME', 'TAB_PRESSED']);
