// Finds what "@" and "~" refer to in a message. It asks by exact names, so that a screenful of them stays cheap.
import {map, of, switchMap, type Observable} from 'rxjs';

import {MAX_CHANNEL_NAME_LENGTH} from '@/constants/channel';
import type {ChannelModel} from '@/database/models/channel';
import type {GroupModel} from '@/database/models/group';
import type {UserModel} from '@/database/models/user';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import {observeTeamIdOfChannel, queryAllChannelsForTeam} from './channel';
import {queryGroupMembershipForMember, queryGroupsByNames} from './group';
import {observeCurrentUserId} from './system';
import {queryUsersByUsername} from './user';

type Mentioned =
  | {kind: 'user'; user: UserModel; isMe: boolean}
  | {kind: 'group'; group: GroupModel; isMine: boolean}
  | {kind: 'unknown'};

/** The user whom the text after "@" names, or else the group. */
export function observeMentioned(database: Database, text: string): Observable<Mentioned> {
  const names = namesOfMention(text);
  return queryUsersByUsername(database, names)
    .observe(['username', 'firstName', 'lastName', 'nickname'])
    .pipe(
      map((users) => users.find(({username}) => username === names[0]) ?? users.at(0)),
      switchMap((user) =>
        user
          ? observeCurrentUserId(database).pipe(
              map((myId): Mentioned => ({kind: 'user', user, isMe: user.id === myId})),
            )
          : observeMentionedGroup(database, names),
      ),
    );
}

/** The channel that the text after "~" names, in the team of the channel in which that stands. */
export function observeLinkedChannel(
  database: Database,
  text: string,
  channelId: string,
): Observable<ChannelModel | undefined> {
  const names = namesOfChannelLink(text);
  return observeTeamIdOfChannel(database, channelId).pipe(
    switchMap((teamId) =>
      queryAllChannelsForTeam(database, teamId)
        .where({name: oneOf(names)})
        .observe(['name', 'displayName']),
    ),
    map((channels) => [...channels].sort((a, b) => b.name.length - a.name.length).at(0)),
  );
}

/** Longest first: a final ".", "_" or "-" may belong to the name or to the sentence. */
export function namesOfMention(text: string): string[] {
  const name = text.toLowerCase();
  return /.[._-]$/.test(name) ? [name, name.slice(0, -1)] : [name];
}

/** Longest first: each final "_" or "-" may belong to the name or to the sentence. */
export function namesOfChannelLink(text: string): string[] {
  const names = [text];
  for (let name = text; name.length <= MAX_CHANNEL_NAME_LENGTH && /.[_-]$/.test(name);) {
    name = name.slice(0, -1);
    names.push(name);
  }
  return names;
}

function observeMentionedGroup(database: Database, names: string[]): Observable<Mentioned> {
  return queryGroupsByNames(database, names)
    .observe(['name'])
    .pipe(
      map((groups) => groups.find(({name}) => name === names[0]) ?? groups.at(0)),
      switchMap((group) => (group ? observeAsMentioned(database, group) : of<Mentioned>({kind: 'unknown'}))),
    );
}

function observeAsMentioned(database: Database, group: GroupModel): Observable<Mentioned> {
  return observeCurrentUserId(database).pipe(
    switchMap((myId) => queryGroupMembershipForMember(database, myId).where({groupId: group.id}).observe()),
    map((memberships) => ({kind: 'group', group, isMine: memberships.length > 0})),
  );
}
