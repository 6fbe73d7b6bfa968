import {route} from '../http/router';
import {callsVersion} from '../state/call';

export const callRoutes = [
  route('GET /enabled', () => ({enabled: true})),
  route('GET /config', ({state}) => state.callsConfig),
  route('GET /version', () => callsVersion()),
];
