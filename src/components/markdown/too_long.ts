import {defineMessage} from 'react-intl';

/** Shown at the end of a text that was cut because it would cost too much to draw. */
export const TOO_LONG = defineMessage({
  id: 'markdown.max_nodes.error',
  defaultMessage:
    'This message is too long to be shown fully on a mobile device. Please view it on desktop or contact an admin to increase this limit.',
});
