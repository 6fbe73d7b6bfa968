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
  /** The sessions of the call, with their users as far as these are stored. */
  sessions: Record<string, CallSession>;
  /** The display name of the call's channel. */
  channelName: string;
  /** Whether the call is in the channel of the user's own notes. */
  isOwnDirectMessage: boolean;
  /** How the call's server shows names, for `displayUsername`. */
  teammateNameDisplay: string;
};

/** What the screens draw of the current call, if there is one. Its server need not be the one on screen. */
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

/** Adds the names of newcomers as they are loaded, without dropping the others. */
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
