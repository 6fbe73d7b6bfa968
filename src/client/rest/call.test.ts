import {testRequests} from '@test/requests';

const CALLS = '/plugins/com.tavrinelle.calls';

testRequests(
  [
    [(c) => c.getEnabled(), `GET ${CALLS}/enabled`],
    [(c) => c.getCallsConfig(), `GET ${CALLS}/config`],
    [(c) => c.getVersion(), `GET ${CALLS}/version`],
    [(c) => c.genTURNCredentials(), `GET ${CALLS}/turn_credentials`],
    [(c) => c.getCalls(), `GET ${CALLS}/channels`],
    [(c) => c.getCallForChannel('c1'), `GET ${CALLS}/channels/c1`],
    [(c) => c.enableChannelCalls('c1', false), `POST ${CALLS}/channels/c1`, {enabled: false}],
    [(c) => c.startCallRecording('c1'), `POST ${CALLS}/channels/c1/recording/start`],
    [(c) => c.stopCallRecording('c1'), `POST ${CALLS}/channels/c1/recording/stop`],
    [(c) => c.dismissCall('c1'), `POST ${CALLS}/channels/c1/dismiss`],
    [(c) => c.endCall('c1'), `POST ${CALLS}/channels/c1/end`],
    [(c) => c.hostMake('c1', 'u1'), `POST ${CALLS}/channels/c1/host/make`, {user_id: 'u1'}],
    [(c) => c.hostMute('c1', 's1'), `POST ${CALLS}/channels/c1/host/mute`, {session_id: 's1'}],
    [(c) => c.hostMuteOthers('c1'), `POST ${CALLS}/channels/c1/host/mute_others`],
    [(c) => c.hostScreenOff('c1', 's1'), `POST ${CALLS}/channels/c1/host/screen_off`, {session_id: 's1'}],
    [(c) => c.hostLowerHand('c1', 's1'), `POST ${CALLS}/channels/c1/host/lower_hand`, {session_id: 's1'}],
    [(c) => c.hostRemove('c1', 's1'), `POST ${CALLS}/channels/c1/host/remove`, {session_id: 's1'}],
  ],
  {isServed: false},
);
