import {describePushLevel, isChannelMentionsIgnored} from './notification_rules';

test.each([
  ['on', 'true', true],
  ['off', 'false', false],
  ['default', 'false', true],
  ['', 'false', true],
  [undefined, undefined, false],
])('with %j for the channel and %j for the account, @channel is ignored: %s', (inChannel, channel, isIgnored) => {
  expect(isChannelMentionsIgnored({ignore_channel_mentions: inChannel}, {channel})).toBe(isIgnored);
});

test.each([
  ['none', 'all', true, 'Never'],
  ['mention', 'mention', true, 'Mentions'],
  ['default', 'mention', true, 'All'],
  [undefined, 'mention', false, 'Mentions'],
  ['default', undefined, false, 'Default'],
])('push %j, account %j, conversation %s reads %s', (inChannel, ofAccount, isConversation, text) => {
  expect(describePushLevel(inChannel, ofAccount, isConversation).defaultMessage).toBe(text);
});
