import {channelBadgeCount, pushBadgePropsChanged, threadBadgeCount} from './push_badge';

const channel = {isMuted: false, isDirect: false};

test.each([
  [{channelPush: 'default', userPush: 'all'}, 5],
  [{channelPush: 'default'}, 2],
  [{channelPush: 'none', userPush: 'all'}, 0],
  [{channelPush: 'none', userPush: 'all', isDirect: true}, 2],
  [{channelPush: 'all', userPush: 'mention'}, 5],
  [{channelPush: 'all', isMuted: true}, 0],
  [{mentions: -1}, 0],
])('five messages with two mentions count under %j as %i', (settings, count) => {
  expect(channelBadgeCount({...channel, unread: 5, mentions: 2, ...settings})).toBe(count);
});

test.each([
  [{userPush: 'all'}, 2],
  [{userPushThreads: 'all'}, 5],
  [{channelPush: 'none', userPushThreads: 'all'}, 0],
  [{channelPush: 'none', channelPushThreads: 'all', isDirect: true}, 5],
])('five replies with two mentions count under %j as %i', (settings, count) => {
  expect(threadBadgeCount({...channel, unreadReplies: 5, unreadMentions: 2, ...settings})).toBe(count);
});

test.each([
  [{push: 'all'}, {}, false],
  [{push: 'all'}, {push: 'all'}, false],
  [{push: 'all'}, {push: 'none'}, true],
  [undefined, {push: 'all'}, true],
  [{push: 'all'}, undefined, false],
])('from %j to %j the badge settings have changed: %s', (before, after, hasChanged) => {
  expect(pushBadgePropsChanged(['push'], before, after)).toBe(hasChanged);
});
