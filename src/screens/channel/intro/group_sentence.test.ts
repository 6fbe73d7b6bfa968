import {getGroupNotificationLevel} from './group_sentence';

test.each([
  {user: {push: 'all'}, channel: {push: 'all', mark_unread: 'mention'}, level: 'muted'},
  {user: {push: 'all'}, channel: {push: 'none'}, level: 'none'},
  {user: {push: 'none'}, channel: {push: 'mention'}, level: 'mention'},
  {user: {push: 'none'}, channel: {push: 'default'}, level: 'none'},
  {user: {push: 'mention'}, channel: {push: 'default'}, level: 'all'},
  {user: undefined, channel: undefined, level: 'all'},
])('a group with $channel notifies a user with $user: $level', ({user, channel, level}) => {
  expect(getGroupNotificationLevel(user, channel)).toBe(level);
});
