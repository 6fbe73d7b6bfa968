import {defineMessage} from 'react-intl';

/** Ends whatever part of a message was cut to what it may cost to draw. */
export const TOO_LONG = defineMessage({
  id: 'markdown.max_nodes.error',
  defaultMessage:
    'This message is too long to be shown fully on a mobile device. Please view it on desktop or contact an admin to increase this limit.',
});
