import {combineLatest, map, type Observable, of, switchMap} from 'rxjs';

import {General} from '@/constants/general';
import {useObserved} from '@/database/hooks';
import {findServerDatabase} from '@/database/manager/open_databases';
import type {ChannelModel} from '@/database/models/channel';
import type {UserModel} from '@/database/models/user';
import {observeChannel} from '@/database/queries/channel';
import {observeTeammateNameDisplay, queryUsersById} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {select} from '@/utils/select';

import {userIds, withUsers} from './sessions';
import {type CallSession, type CurrentCall, observeCurrentCall, useCurrentCall} from './state';

export type CurrentCallView = {
  call: CurrentCall;
  /** Those of the call, with their users as far as these are stored. */
  sessions: Record<string, CallSession>;
  /** The display name of the call's channel. */
  channelName: string;
  /** The user calls from the channel of their own notes. */
  isOwnDirectMessage: boolean;
  /** That of the call's server, for `displayUsername`. */
  teammateNameDisplay: string;
};

/** What is drawn of the current call, if there is one. It can be on another server than the screen. */
export function useCurrentCallView(): CurrentCallView | undefined {
  const call = useCurrentCall();
  const surroundings = useObserved(observeSurroundings, []);
  const {
    channelName = '',
    isOwnDirectMessage = false,
    teammateNameDisplay = '',
    users = new Map(),
  } = surroundings ?? {};
  if (!call) {
    return undefined;
  }
  const sessions = withUsers(call.sessions, users);
  const own = sessions[call.mySessionId];
  if (own) {
    own.muted = call.isMuted;
  }
  return {call, sessions, channelName, isOwnDirectMessage, teammateNameDisplay};
}

type Surroundings = Partial<Pick<CurrentCallView, 'channelName'>> &
  Pick<CurrentCallView, 'isOwnDirectMessage' | 'teammateNameDisplay'> & {users: Map<string, UserModel>};

/** A newcomer's name follows, while those of the others stay. */
function observeSurroundings(): Observable<Surroundings | undefined> {
  const place = select(observeCurrentCall(), (call) => JSON.stringify([call?.serverUrl, call?.channelId]));
  return place.pipe(
    switchMap((text) => {
      const [serverUrl, channelId]: string[] = JSON.parse(text);
      const database = findServerDatabase(serverUrl);
      const channel = database && observeChannel(database, channelId);
      return database && channel
        ? combineLatest({
            channelName: select(channel, (record) => record?.displayName),
            isOwnDirectMessage: select(channel, isOwnNotes),
            teammateNameDisplay: observeTeammateNameDisplay(database),
            users: observeParticipants(database),
          })
        : of(undefined);
    }),
  );
}

function isOwnNotes(channel?: ChannelModel): boolean {
  const [first, second] = channel?.name.split('__') ?? [];
  return channel?.type === General.DM_CHANNEL && first === second;
}

function observeParticipants(database: Database): Observable<Map<string, UserModel>> {
  return select(observeCurrentCall(), (call) => userIds(Object.values(call?.sessions ?? {})).join()).pipe(
    switchMap((ids) =>
      queryUsersById(database, ids.split(',')).observe([
        'nickname',
        'username',
        'firstName',
        'lastName',
        'lastPictureUpdate',
      ]),
    ),
    map((users) => new Map(users.map((user) => [user.id, user]))),
  );
}
