/*
 * Serves the HTTP side of calls: it reports which channels have a call or a switch, turns calls on
 * and off, and carries out what a host asks of a running call. The helpers at the bottom narrow a
 * request step by step, from a membership to a running call, to a call the asker may steer, to one
 * seat in it. Each step throws on failure, so a route reaches the state functions only with a
 * checked target. Lasting state is read from the shared chat state, and nothing is kept here
 * between requests.
 */
import type {RawCallSession, RawChannelCall} from '@/types/call';

import {ApiError, forbidden, found} from '../http/errors';
import {OK} from '../http/reply';
import {type Context, route} from '../http/router';
import {can, channelsOf, readableChannel} from '../state/access';
import {
  type Call,
  callsVersion,
  type CallSeat,
  changeRecording,
  dismissCall,
  endCall,
  giveOrder,
  leaveCall,
  raiseHand,
  setHost,
  setUnmuted,
  shareScreen,
  switchCalls,
} from '../state/call';
import {createPost} from '../state/post';
import {requireMember} from '../state/unread';

type ChannelContext = Context<'channelId'>;

/** The calls plugin's own routes. Calls themselves are held over a websocket. */
export const callRoutes = [
  route('GET /enabled', ({state}) => ({enabled: state.callsConfig.DefaultEnabled})),
  route('GET /config', ({state}) => state.callsConfig),
  route('GET /version', () => callsVersion()),
  route('GET /turn_credentials', () => null),

  route('GET /channels', (context) =>
    channelsOf(context.state, context.me.id)
      .map(({id}) => describeChannel(context, id))
      .filter(({call, enabled}) => call || enabled !== undefined),
  ),
  route('GET /channels/:channelId', (context) =>
    describeChannel(context, readableChannel(context, context.params.channelId).id),
  ),
  route('POST /channels/:channelId', (context) => {
    const {state, me, body} = context;
    const channel = readableChannel(context, context.params.channelId);
    const isChannelAdmin = state.channelMembers.get(channel.id, me.id)?.scheme_admin;
    // A channel admin passes only while AllowEnableCalls is on, whereas manage_system is enough by
    // itself. Somebody without a membership has no scheme_admin and is refused unless they hold
    // manage_system.
    if (!can(context, 'manage_system') && !(isChannelAdmin && state.callsConfig.AllowEnableCalls)) {
      throw forbidden();
    }
    const enabled = body.field('enabled').flag();
    switchCalls(state, channel.id, enabled);
    return {enabled};
  }),

  route('POST /channels/:channelId/dismiss', (context) => {
    dismissCall(context.state, runningCall(context), context.me.id);
    return OK;
  }),
  route('POST /channels/:channelId/end', (context) => {
    endCall(context.state, hostedCall(context));
    return OK;
  }),

  route('POST /channels/:channelId/recording/start', (context) => {
    const call = hostedCall(context);
    // A finished recording stays on the call with a non-zero end_at, so only one whose end_at is
    // still 0 blocks a new start.
    if (call.recording && !call.recording.end_at) {
      throw new ApiError(403, 'app.recording.start.app_error', 'A recording is already in progress.');
    }
    const now = context.state.clock.now();
    // The first change puts end_at back to 0, because both this route and the stop route read a
    // non-zero end_at as finished. The second then fills in start_at alone, with a fresh reading
    // of the clock.
    changeRecording(context.state, call, {init_at: now, start_at: 0, end_at: 0});
    return changeRecording(context.state, call, {start_at: context.state.clock.now()});
  }),
  route('POST /channels/:channelId/recording/stop', (context) => {
    const {state, me} = context;
    const call = hostedCall(context);
    if (!call.recording || call.recording.end_at) {
      throw new ApiError(403, 'app.recording.stop.app_error', 'No recording is in progress.');
    }
    const job = changeRecording(state, call, {end_at: state.clock.now()});
    // The notice goes into the call's own thread, under the name of whoever stopped the recording,
    // who need not be the host.
    createPost(state, {
      channel_id: call.channel_id,
      root_id: call.thread_id,
      user_id: me.id,
      message: 'A practice server keeps no recordings. A real one would have posted it here.',
    });
    return job;
  }),

  route('POST /channels/:channelId/host/make', (context) => {
    const call = hostedCall(context);
    const userId = context.body.field('user_id').text();
    // Used only for its throw: a user with no session in this call cannot become its host.
    found(
      Object.values(call.sessions).find(({user_id}) => user_id === userId),
      'session',
    );
    setHost(context.state, call, userId);
    return OK;
  }),
  route('POST /channels/:channelId/host/mute', (context) => {
    mute(context, hostedSeat(context));
    return OK;
  }),
  route('POST /channels/:channelId/host/mute_others', (context) => {
    const call = hostedCall(context);
    // The caller is left out by user id, not by session, so none of their own sessions is muted.
    // Sessions that are already muted get no order.
    Object.values(call.sessions)
      .filter(({user_id, unmuted}) => unmuted && user_id !== context.me.id)
      .forEach((session) => mute(context, {call, session}));
    return OK;
  }),
  route('POST /channels/:channelId/host/screen_off', (context) => {
    const seat = hostedSeat(context);
    // Sharing is stopped only if this seat is the one sharing. Otherwise nothing changes and the
    // answer is still OK.
    if (seat.call.screen_sharing_session_id === seat.session.session_id) {
      shareScreen(context.state, seat, false);
    }
    return OK;
  }),
  route('POST /channels/:channelId/host/lower_hand', (context) => {
    const seat = hostedSeat(context);
    giveOrder(context.state, seat, 'host_lower_hand', () => raiseHand(context.state, seat, false));
    return OK;
  }),
  route('POST /channels/:channelId/host/remove', (context) => {
    const seat = hostedSeat(context);
    giveOrder(context.state, seat, 'host_removed', () => leaveCall(context.state, seat));
    return OK;
  }),
];

/**
 * Leaves enabled undefined when no switch is stored, which differs from false. The list route
 * depends on this: a channel switched off is still listed, while one with neither a switch nor a
 * call is dropped.
 */
function describeChannel({state}: Context, channelId: string): RawChannelCall {
  return {channel_id: channelId, enabled: state.callSwitches.get(channelId), call: state.calls.get(channelId)};
}

function runningCall({state, me, params}: ChannelContext): Call {
  // Membership comes first, so a non-member gets that error whether or not a call is running.
  requireMember(state, params.channelId, me.id);
  return found(state.calls.get(params.channelId), 'call');
}

/** A call that the asker may steer. */
function hostedCall(context: ChannelContext): Call {
  const call = runningCall(context);
  // The host is a user, not a session. Holders of manage_system may steer too, but they have
  // already had to pass the membership check in runningCall.
  if (call.host_id !== context.me.id && !can(context, 'manage_system')) {
    throw forbidden();
  }
  return call;
}

function hostedSeat(context: ChannelContext): CallSeat {
  const call = hostedCall(context);
  // The id is looked up among this call's sessions alone, so a session of another call counts as
  // not found.
  const session: RawCallSession | undefined = call.sessions[context.body.field('session_id').text()];
  return {call, session: found(session, 'session')};
}

function mute({state}: Context, seat: CallSeat) {
  giveOrder(state, seat, 'host_mute', () => setUnmuted(state, seat, false));
}
