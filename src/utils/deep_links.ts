import {DeepLink} from '@/constants/deep_links';
import {Launch} from '@/constants/launch';

import {parseUrl, safeDecodeURIComponent} from './url/parse';
import {stripTrailingSlashes} from './url/rewrite';

/** `serverUrl` is the server's address without its scheme. */
type Kind<Type, Data = unknown> = {type: Type; data: {serverUrl: string} & Data};

type Target =
  | Kind<typeof DeepLink.Channel | typeof DeepLink.GroupMessage, {teamName: string; channelName: string}>
  | Kind<typeof DeepLink.DirectMessage, {teamName: string; userName: string}>
  | Kind<typeof DeepLink.Permalink, {teamName: string; postId: string}>
  | Kind<typeof DeepLink.Tactoras, {tactoraId: string}>
  | Kind<typeof DeepLink.TactoraRuns | typeof DeepLink.TactoraRunsRetrospective, {tactoraRunId: string}>
  | Kind<typeof DeepLink.MagicLink, {token: string}>
  | Kind<typeof DeepLink.Server>;

export type ValidDeepLink = Target & {url: string};

export type ParsedDeepLink = ValidDeepLink | {type: typeof DeepLink.Invalid; url: string; data?: undefined};

type DeepLinkLaunchProps = {
  launchType: typeof Launch.DeepLink;
  coldStart: boolean;
  extra: ParsedDeepLink;
  launchError: boolean;
};

const ID_PATH_PATTERN = '[a-z0-9]{26}';
const TOKEN_PATH_PATTERN = '[a-z0-9]{64}';
const TEAM_NAME_PATH_PATTERN = '[a-z0-9\\-_]+';
const IDENTIFIER_PATH_PATTERN = '[@a-zA-Z\\-_0-9][@a-zA-Z\\-_0-9.:]*';

const CHANNEL = afterServer(`(${TEAM_NAME_PATH_PATTERN})/(channels|messages)/(${IDENTIFIER_PATH_PATTERN})`);
const PERMALINK = afterServer(`(${TEAM_NAME_PATH_PATTERN})/pl/(${ID_PATH_PATTERN})`);
const TACTORA = afterServer(`tactoras/tactoras/(${ID_PATH_PATTERN})`);
const RETROSPECTIVE = afterServer(`tactoras/runs/(${ID_PATH_PATTERN})/retrospective`);
const RUN = afterServer(`tactoras/runs/(${ID_PATH_PATTERN})`);
const MAGIC_LINK = afterServer('login/one_time_link');
const TOKEN = new RegExp(`[?&]t=(${TOKEN_PATH_PATTERN})(&|$)`);
const SERVER_ADDRESS = /^[a-z0-9.-]+(:\d+)?(\/[\w/-]*)?$/i;

// These pages belong to the web app, so what comes before them is the server's address.
const ENDING_WORDS = new Set(['login', 'signup', 'admin_console']);

/** Any other scheme leads to another program, whatever follows it. */
const SCHEMES = new Set(['', 'http:', 'https:', 'tavrinelle:']);

/** `asServer` says that the link comes from outside the app. Only then can it be just the address of a server. */
export function parseDeepLink(url: string, {asServer = false} = {}): ParsedDeepLink {
  const {host, pathname, search} = parseUrl(url);
  const address = stripTrailingSlashes(host + pathname.replaceAll('%40', '@'));
  const target = MAGIC_LINK.test(address)
    ? matchMagicLinkDeeplink(address, search)
    : (matchChannelDeeplink(address) ??
      matchPermalinkDeeplink(address) ??
      matchTactorasDeeplink(address) ??
      matchTactoraRunsRetrospectiveDeeplink(address) ??
      matchTactoraRunsDeeplink(address) ??
      (asServer ? matchServerDeepLink(address) : undefined));
  return {...(target ?? {type: DeepLink.Invalid}), url};
}

/** For a link inside the app, which may be relative to the server. Nothing when it is to be opened outside. */
export function matchDeepLink(url: string, serverUrl: string): ValidDeepLink | undefined {
  const {protocol} = parseUrl(url);
  if (!url || !serverUrl || !SCHEMES.has(protocol)) {
    return undefined;
  }
  // Without the slash, "@evil.example/..." would turn the server into a user's name at another one.
  const link = parseDeepLink(protocol ? url : `${serverUrl}/${url.replace(/^\/+/, '')}`);
  return link.type === DeepLink.Invalid ? undefined : link;
}

export function getLaunchPropsFromDeepLink(url: string, {coldStart = false} = {}): DeepLinkLaunchProps {
  const extra = parseDeepLink(url, {asServer: coldStart});
  return {launchType: Launch.DeepLink, coldStart, extra, launchError: extra.type === DeepLink.Invalid};
}

/** The server in an address without a scheme, or nothing when it cannot be one. */
function extractServerUrl(address: string): string | undefined {
  const cleaned = safeDecodeURIComponent(address)
    .replace(/\.{2,}/g, '')
    .replace(/\/+/g, '/');
  if (!SERVER_ADDRESS.test(cleaned)) {
    return undefined;
  }
  const [host, ...path] = stripTrailingSlashes(cleaned).split('/');
  if (ENDING_WORDS.has(path[0])) {
    return host;
  }
  return [host, ...(ENDING_WORDS.has(path[path.length - 1]) ? path.slice(0, -1) : path)].join('/');
}

function matchChannelDeeplink(address: string): Target | undefined {
  const [, serverUrl, teamName, path, name] = CHANNEL.exec(address) ?? [];
  if (!serverUrl) {
    return undefined;
  }
  if (path === 'messages' && name.startsWith('@')) {
    return {type: DeepLink.DirectMessage, data: {serverUrl, teamName, userName: name.slice(1)}};
  }
  const type = path === 'channels' ? DeepLink.Channel : DeepLink.GroupMessage;
  return {type, data: {serverUrl, teamName, channelName: name}};
}

function matchPermalinkDeeplink(address: string): Target | undefined {
  const [, serverUrl, teamName, postId] = PERMALINK.exec(address) ?? [];
  return serverUrl ? {type: DeepLink.Permalink, data: {serverUrl, teamName, postId}} : undefined;
}

function matchTactorasDeeplink(address: string): Target | undefined {
  const [, serverUrl, tactoraId] = TACTORA.exec(address) ?? [];
  return serverUrl ? {type: DeepLink.Tactoras, data: {serverUrl, tactoraId}} : undefined;
}

function matchTactoraRunsRetrospectiveDeeplink(address: string): Target | undefined {
  const [, serverUrl, tactoraRunId] = RETROSPECTIVE.exec(address) ?? [];
  return serverUrl ? {type: DeepLink.TactoraRunsRetrospective, data: {serverUrl, tactoraRunId}} : undefined;
}

function matchTactoraRunsDeeplink(address: string): Target | undefined {
  const [, serverUrl, tactoraRunId] = RUN.exec(address) ?? [];
  return serverUrl ? {type: DeepLink.TactoraRuns, data: {serverUrl, tactoraRunId}} : undefined;
}

function matchMagicLinkDeeplink(address: string, search: string): Target | undefined {
  const [, serverUrl] = MAGIC_LINK.exec(address) ?? [];
  const [, token] = TOKEN.exec(search) ?? [];
  return serverUrl && token ? {type: DeepLink.MagicLink, data: {serverUrl, token}} : undefined;
}

function matchServerDeepLink(address: string): Target | undefined {
  const serverUrl = extractServerUrl(address);
  return serverUrl ? {type: DeepLink.Server, data: {serverUrl}} : undefined;
}

/** A server may lie under a path of its own, so all that stands before the known ending is its address. */
function afterServer(ending: string): RegExp {
  return new RegExp(`^(.+)/${ending}$`);
}
