/*
 * Lists shared channels and remote clusters, and shares a channel with a remote or ends that. The
 * pairs of channel and remote in state.channelRemotes are the source; the channel's own shared
 * flag is derived from them after each invite or uninvite and is what the team's list filters by.
 */
import {found} from '../http/errors';
import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {canRead, demand, permittedTeam, readableChannel, writableChannel} from '../state/access';
import {updateChannel} from '../state/channel';

export const sharedChannelRoutes = [
  route('GET /sharedchannels/:teamId', (context) => {
    const {state, params, query} = context;
    const team = permittedTeam(context, params.teamId);
    return query.page(
      state.channels
        .all()
        .filter((channel) => channel.shared && channel.team_id === team.id && canRead(context, channel)),
    );
  }),
  route('GET /sharedchannels/:channelId/remotes', (context) =>
    context.state.channelRemotes.valuesOf(readableChannel(context, context.params.channelId).id),
  ),
  route('GET /remotecluster', (context) => {
    const {state, query} = context;
    demand(context, 'manage_shared_channels');
    return [...state.remoteClusters.values()].filter(
      (remote) => !state.channelRemotes.has(query.text('not_in_channel'), remote.remote_id),
    );
  }),
  route('POST /remotecluster/:remoteId/channels/:channelId/invite', (context) => share(context, true)),
  route('POST /remotecluster/:remoteId/channels/:channelId/uninvite', (context) => share(context, false)),
];

function share(context: Context<'remoteId' | 'channelId'>, isShared: boolean) {
  const {state, me, params} = context;
  const channel = writableChannel(context, params.channelId, 'manage_shared_channels');
  const remote = found(state.remoteClusters.get(params.remoteId), 'remote_cluster');
  if (isShared) {
    state.channelRemotes.set(channel.id, remote.remote_id, remote);
  } else {
    state.channelRemotes.delete(channel.id, remote.remote_id);
  }
  // The flag is computed after the pair was set or deleted, so it reflects the new state. With two
  // remotes, uninviting one leaves 1 > 0 and the channel stays shared; uninviting the second
  // leaves 0 and clears the flag.
  updateChannel(state, channel, {shared: state.channelRemotes.keysOf(channel.id).length > 0}, me);
  return OK;
}
