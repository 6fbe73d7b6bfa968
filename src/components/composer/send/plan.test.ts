import {aFile} from '@test/fixtures';

import {planSend, type SendInputs} from './plan';

const ORDINARY = {
  files: [],
  isScheduled: false,
  customEmojis: [],
  enableConfirmNotificationsToChannel: true,
  useChannelMentions: true,
  membersCount: 6,
};
const POST = {kind: 'post', asksAboutFiles: false};

test.each<[string, Partial<SendInputs>, object]>([
  ['-:smile:', {}, {kind: 'reaction', emoji: 'smile', add: false}],
  ['+:smile:', {files: [aFile()]}, POST],
  ['+:smile:', {isScheduled: true}, POST],
  ['/away @all', {}, {kind: 'command'}],
  [' /away', {}, POST],
  ['/away', {isScheduled: true}, POST],
  ['look', {files: [aFile(), aFile({failed: true})]}, {...POST, asksAboutFiles: true}],
  ['look', {files: [aFile({id: undefined})]}, {...POST, asksAboutFiles: true}],
  ['_@Here', {}, {...POST, asksAboutChannel: 'here'}],
  ['@here @channel.', {}, {...POST, asksAboutChannel: 'all'}],
  ['`@all` user@all @channels @here-team', {}, POST],
  ['@all', {membersCount: 5}, POST],
  ['@all', {useChannelMentions: false}, POST],
  ['@all', {enableConfirmNotificationsToChannel: false}, POST],
])('sending %j with %j is planned as %j', (text, inputs, plan) => {
  expect(planSend({...ORDINARY, text, ...inputs})).toEqual(plan);
});
