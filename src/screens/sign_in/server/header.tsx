import {defineMessages} from 'react-intl';

import {FormattedText} from '@/components/formatted_text';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

import {Intro} from '../intro';

const messages = defineMessages({
  connect: {id: 'mobile.components.select_server_view.msg_connect', defaultMessage: 'Let’s Connect to a Server'},
  add: {id: 'servers.create_button', defaultMessage: 'Add a server'},
  description: {
    id: 'mobile.components.select_server_view.msg_description',
    defaultMessage: "A server is your team's communication hub accessed using a unique URL",
  },
});

export function ServerHeader({additionalServer}: {additionalServer: boolean}) {
  const color = dimmedColor(useTheme());
  if (additionalServer) {
    return <Intro title={messages.add} description={messages.description} />;
  }
  const welcome = (
    <FormattedText
      id='mobile.components.select_server_view.msg_welcome'
      defaultMessage='Welcome'
      style={[typography('Heading', 400), {color, marginBottom: -12}]}
    />
  );
  return <Intro above={welcome} title={messages.connect} description={messages.description} />;
}
