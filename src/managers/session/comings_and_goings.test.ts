// Somebody signs in and out of two servers, while these end sessions and break off. For some steps there is no network.
// Whatever overlaps, each server is then signed in with all that belongs to it, or out with nothing left. A failure
// tells the steps.

import {setTimeout as pause} from 'node:timers/promises';

import type {ChatServer} from '@chat_server/server';
import {chooser, seedsOr} from '@test/chance';
import {eventually} from '@test/eventually';
import {unknownServer} from '@test/signed_in_server';

import {probeServer} from '@/actions/remote/ping';
import {logout} from '@/actions/remote/session';
import {login} from '@/actions/remote/sign_in';
import {NetworkManager} from '@/client/network_manager';
import {getServerCredentials} from '@/database/credentials';
import {serverDatabasePath} from '@/database/manager/files';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getActiveServerUrl, getServer} from '@/database/queries/servers';
import {getCurrentUserId} from '@/database/queries/system';
import {WebsocketManager} from '@/managers/websocket/manager';
import {control as sqlite} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';

import {SessionManager} from '.';
import {switchToServer} from './switching';

const STEPS = 14;

const isSignedIn = async ({url}: ChatServer) => Boolean((await getServer(url))?.lastActiveAt);

async function signIn({url, state}: ChatServer, loginId: string) {
  await probeServer(url);
  await login(url, {loginId, password: 'practice', config: state.config, serverDisplayName: url});
}

/** All that a signed-in server has, and a signed-out one has not. */
async function belongingsOf({url}: ChatServer) {
  return {
    token: Boolean(await getServerCredentials(url)),
    client: Boolean(NetworkManager.findClient(url)?.hasToken),
    socket: WebsocketManager.isConnected(url),
    database: Boolean(findServerDatabase(url)),
    file: sqlite.exists(serverDatabasePath(url)),
  };
}

test.each(seedsOr('4,7,10'))(
  'sessions that begin and end at any moment leave no half of one (seed %i)',
  async (seed) => {
    const choose = chooser(seed);
    SessionManager.init();
    await WebsocketManager.init([]);
    const servers = [await unknownServer(), await unknownServer()];
    const signingIn = new Set<ChatServer>();

    const steps: Record<string, (server: ChatServer) => unknown> = {
      async 'sign in'(server) {
        // The form takes one press at a time, and refuses a server that is signed in.
        if (!signingIn.has(server) && !(await isSignedIn(server))) {
          signingIn.add(server);
          await signIn(server, choose(['alice', 'bob'])).finally(() => signingIn.delete(server));
        }
      },
      'log out': async (server) => (await isSignedIn(server)) && logout(server.url, undefined, {skipAlert: true}),
      'switch to it': async (server) => (await isSignedIn(server)) && switchToServer(server.url),
      'end its sessions': (server) => ['alice', 'bob'].forEach((name) => server.endSessions(name)),
      'break its line': (server) => server.dropSockets(),
      'lose an answer': (server) => server.loseAnswer(undefined, {times: 1}),
      'refuse a request': (server) => server.answerWith(503, undefined, {times: 1}),
      'leave the app': () => testDevice.appState.set('background'),
      'return to the app': () => testDevice.appState.set('active'),
      'lose the network': () => testDevice.network.set({isConnected: false}),
      'find the network': () => testDevice.network.set({isConnected: true}),
    };
    const story: string[] = [];
    const underWay: unknown[] = [];
    for (let count = 0; count < STEPS; count++) {
      const [name, place] = [choose(['sign in', 'sign in', ...Object.keys(steps)]), choose([0, 1])];
      story.push(`${name} (${place})`);
      underWay.push(steps[name](servers[place]));
      await pause(choose([0, 5, 20, 60, 200]));
    }
    testDevice.network.set({isConnected: true});
    testDevice.appState.set('active');
    await Promise.all(underWay);
    // An idle app hears of an ended session only with its next request.
    servers.forEach((server) => server.dropSockets());

    const look = async () => {
      const signedIn = [];
      for (const server of servers) {
        const isIn = await isSignedIn(server);
        const all = {token: isIn, client: isIn, socket: isIn, database: isIn, file: isIn};
        expect({...(await belongingsOf(server)), story}).toEqual({...all, story});
        const database = findServerDatabase(server.url);
        const token = (await getServerCredentials(server.url))?.token ?? '';
        expect(database && (await getCurrentUserId(database))).toBe(server.state.sessions.get(token)?.user_id);
        signedIn.push(...(isIn ? [server.url] : []));
      }
      expect(signedIn.length > 0 ? signedIn : ['']).toContain(await getActiveServerUrl());
    };
    await eventually(look).finally(() => SessionManager.cleanup());
  },
);
