import {testRequests} from '@test/requests';

testRequests([
  [(c) => c.getSharedChannels('t1'), 'GET /api/v4/sharedchannels/t1?page=0&per_page=60'],
  [(c) => c.getRemoteClusters(), 'GET /api/v4/remotecluster'],
  [(c) => c.getRemoteClusters({onlyConfirmed: true}), 'GET /api/v4/remotecluster?only_confirmed=true'],
  [
    (c) => c.getRemoteClusters({excludePlugins: true, notInChannel: 'c1'}),
    'GET /api/v4/remotecluster?exclude_plugins=true&not_in_channel=c1',
  ],
  [(c) => c.getChannelSharedRemotes('c1'), 'GET /api/v4/sharedchannels/c1/remotes'],
  [(c) => c.shareChannelWithRemote('c1', 'r1'), 'POST /api/v4/remotecluster/r1/channels/c1/invite'],
  [(c) => c.unshareChannelFromRemote('c1', 'r1'), 'POST /api/v4/remotecluster/r1/channels/c1/uninvite'],
]);
