import {nameMirror} from './name_mirror';

export const ManageOptions = nameMirror(['MAKE_CHANNEL_ADMIN', 'MAKE_CHANNEL_MEMBER', 'REMOVE_USER']);
