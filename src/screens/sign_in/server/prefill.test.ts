import {Launch} from '@/constants/launch';
import {parseDeepLink} from '@/utils/deep_links';

import {getPrefill} from './prefill';

const FIRM = {serverUrl: 'https://firm.example/', serverName: 'Firm'};
const LOCKED = {...FIRM, allowOtherServers: 'false'};
const byLink = (url: string) => ({launchType: Launch.DeepLink, launchError: true, extra: parseDeepLink(url)});

test.each([
  ['a managed server is offered', {}, FIRM, {url: FIRM.serverUrl, displayName: 'Firm', connectsAtOnce: false}],
  ['a lock beats the launch', {serverUrl: 'https://own.example'}, LOCKED, {url: FIRM.serverUrl, connectsAtOnce: true}],
  ['a further server starts empty', {launchType: Launch.AddServer}, FIRM, {url: undefined, displayName: undefined}],
  [
    'a link keeps its port',
    byLink('tavrinelle://own.example:8443/a/channels/b'),
    {},
    {url: 'https://own.example:8443', connectsAtOnce: true},
  ],
  ['a link keeps plain http', byLink('http://own.example/a/channels/b'), {}, {url: 'http://own.example'}],
  ['an invalid link names no server', byLink('tavrinelle://'), {}, {url: undefined, isLinkDenied: false}],
  [
    'a link to the locked server connects at once',
    byLink('tavrinelle://firm.example/a/channels/b'),
    LOCKED,
    {connectsAtOnce: true, isLinkDenied: false},
  ],
  [
    'a link to another is denied',
    byLink('tavrinelle://own.example/a/channels/b'),
    LOCKED,
    {url: FIRM.serverUrl, connectsAtOnce: false, isLinkDenied: true},
  ],
])('%s', (_, launch, managed, expected) => {
  expect(getPrefill(launch, managed)).toMatchObject(expected);
});
