import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, waitFor} from '@testing-library/react-native';
import {createRef, type Ref, useImperativeHandle, useState} from 'react';

import {queryTeamSearchHistoryByTeamId} from '@/database/queries/team';
import {delay} from '@/utils/promises';

import {type Search, useSearch} from './use_search';

const MESSAGES = 'POST /api/v4/teams/team/posts/search';
const FILES = 'POST /api/v4/teams/team/files/search';

type Handle = Search & {setIsShown: (isShown: boolean) => void};

function Probe({ref}: {ref: Ref<Handle>}) {
  const [isShown, setIsShown] = useState(true);
  const search = useSearch(isShown);
  useImperativeHandle(ref, () => ({...search, setIsShown}));
  return null;
}

async function openSearch() {
  const signedIn = await signedInServer();
  const {server, database} = signedIn;
  ['alpha', 'beta'].forEach((word) => server.addPost(aPost({id: word, message: word})));
  const handle = createRef<Handle>();
  renderInApp(<Probe ref={handle} />, signedIn);
  return {
    server,
    history: async () => (await queryTeamSearchHistoryByTeamId(database, 'team').fetch()).map(({term}) => term),
    does: (action: (search: Handle) => void) => act(async () => handle.current && action(handle.current)),
    shows: (order?: string[]) =>
      waitFor(() => expect([handle.current?.isLoading, handle.current?.messages?.order]).toEqual([false, order])),
    settle: () => act(() => delay(200)),
  };
}

test('a late answer does not replace that of a newer search', async () => {
  const {server, does, shows, settle} = await openSearch();
  const release = server.stall(MESSAGES, {times: 1});
  await does(({run}) => run('team', 'alpha'));
  await settle();
  await does(({run}) => run('team', 'beta'));
  await shows(['beta']);
  release();
  await settle();
  await shows(['beta']);
});

test('a failure keeps the messages of the same search, and never shows those of another', async () => {
  const {server, does, shows, settle} = await openSearch();
  await does(({run}) => run('team', 'alpha'));
  await shows(['alpha']);

  server.answerWith(403, MESSAGES);
  await does(({setIsShown}) => setIsShown(false));
  await does(({setIsShown}) => setIsShown(true));
  await settle();
  expect(server.requests.filter((request) => request === MESSAGES)).toHaveLength(2);
  await shows(['alpha']);

  await does(({run}) => run('team', 'beta'));
  await shows(undefined);
});

test('a filter asks only for files, and neither a blank search nor one of all teams is remembered', async () => {
  const {server, does, shows, history} = await openSearch();
  await does(({run}) => run('', 'beta'));
  await shows(['beta']);
  await does(({run}) => run('team', 'alpha'));
  await shows(['alpha']);

  const earlier = server.requests.length;
  await does(({filterFiles}) => filterFiles('AUDIO'));
  await shows(['alpha']);
  await does(({run}) => run('team', '   '));
  await shows(undefined);
  expect(server.requests.slice(earlier)).toEqual([FILES]);
  expect(await history()).toEqual(['alpha']);
});
