import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {screen} from '@testing-library/react-native';

import type {ChannelBannerInfo} from '@/types/channel';

import {ChannelBanner} from './channel_banner';

const SECRET = {id: 'secret', name: 'Secret', color: '#FF0000'};
const OWN = {enabled: true, text: 'Mind the **gap**', background_color: '#FFFF00'};
const TIMES = {create_at: 1, update_at: 1, delete_at: 0};

test.each<[ChannelBannerInfo, boolean, string, string]>([
  [OWN, false, 'Mind the gap', OWN.background_color],
  [{...OWN, enabled: false}, true, 'Mind the gap', SECRET.color],
  [{...OWN, text: ''}, true, 'Secret', SECRET.color],
])('a channel with %j, classified: %s, shows "%s"', async (banner_info, isClassified, text, backgroundColor) => {
  const signedIn = await signedInServer({prepare: (server) => server.addChannel({id: 'marked', banner_info})});
  if (isClassified) {
    const field = {id: 'field', group_id: 'group', name: 'classification', type: 'select', object_type: 'channel'};
    const value = {id: 'value', group_id: 'group', field_id: 'field', value: SECRET.id};
    await signedIn.operator.handlePropertyFields({
      fields: [{...field, ...TIMES, target_type: 'system', target_id: '', attrs: {options: [SECRET]}}],
      prepareRecordsOnly: false,
    });
    await signedIn.operator.handlePropertyValues({
      values: [{...value, ...TIMES, target_type: 'channel', target_id: 'marked'}],
      prepareRecordsOnly: false,
    });
  }
  renderInApp(<ChannelBanner channelId='marked' isTopItem />, signedIn);
  expect(await screen.findByRole('button', {name: text})).toHaveStyle({backgroundColor});
});
