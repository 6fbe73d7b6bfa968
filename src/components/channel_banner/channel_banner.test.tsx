import {aPropertyField, aPropertyValue} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {screen} from '@testing-library/react-native';

import type {ChannelBannerInfo} from '@/types/channel';

import {ChannelBanner} from './channel_banner';

const SECRET = {id: 'secret', name: 'Secret', color: '#FF0000'};
const OWN = {enabled: true, text: 'Mind the **gap**', background_color: '#FFFF00'};

test.each<[ChannelBannerInfo, boolean, string, string]>([
  [OWN, false, 'Mind the gap', OWN.background_color],
  [{...OWN, enabled: false}, true, 'Mind the gap', SECRET.color],
  [{...OWN, text: ''}, true, 'Secret', SECRET.color],
])('a channel with %j, classified: %s, shows "%s"', async (banner_info, isClassified, text, backgroundColor) => {
  const signedIn = await signedInServer({prepare: (server) => server.addChannel({id: 'marked', banner_info})});
  if (isClassified) {
    await signedIn.operator.handlePropertyFields({
      fields: [aPropertyField({name: 'classification', type: 'select', attrs: {options: [SECRET]}})],
      prepareRecordsOnly: false,
    });
    await signedIn.operator.handlePropertyValues({
      values: [aPropertyValue({target_id: 'marked', value: SECRET.id})],
      prepareRecordsOnly: false,
    });
  }
  renderInApp(<ChannelBanner channelId='marked' isTopItem />, signedIn);
  expect(await screen.findByRole('button', {name: text})).toHaveStyle({backgroundColor});
});
