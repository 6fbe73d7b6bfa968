import {useEffect, useState} from 'react';

import type {ActionResult} from '@/actions/frame';
import {addSearchToTeamSearchHistory} from '@/actions/local/search_history';
import {searchFiles, searchPosts} from '@/actions/remote/search';
import {Team} from '@/constants/team';
import {useServerUrl} from '@/database/server_context';
import type {SearchParams} from '@/types/post';
import {startDetached} from '@/utils/detached';
import {type FileFilter, FileFilters} from '@/utils/file/kinds';

import {getSearchParams, removeChannelAndUserFiltersFromString} from './terms';

type Question = {teamId: string; term: string; filter: FileFilter};
type Ask<Found extends object> = (
  serverUrl: string,
  teamId: string,
  params: SearchParams,
) => Promise<ActionResult<Found>>;

export type Search = ReturnType<typeof useSearch>;

/** The last search and what it found. Whenever the screen shows again, the results are renewed in place. */
export function useSearch(isShown: boolean) {
  const serverUrl = useServerUrl();
  const [asked, setAsked] = useState<{messages: Question; files: Question}>();
  const messages = useAnswer(searchPosts, asked?.messages, isShown);
  const files = useAnswer(searchFiles, asked?.files, isShown);
  const filter = asked?.files.filter ?? FileFilters.ALL;

  /** A blank term ends the search. */
  function run(teamId: string, term: string, newFilter = filter) {
    if (term.trim() === '') {
      setAsked(undefined);
      return;
    }
    const question = {teamId, term, filter: newFilter};
    setAsked({messages: question, files: question});
    if (teamId !== Team.ALL_TEAMS_ID) {
      startDetached(addSearchToTeamSearchHistory(serverUrl, teamId, term), 'Remembering a search');
    }
  }

  return {
    term: asked?.messages.term,
    filter,
    isLoading: messages.isLoading || files.isLoading,
    /** After the loading, these are missing only if the search has failed. */
    messages: messages.found,
    files: files.found?.files,
    run,
    /**
     * Asks the same of another team, without filters that fit only the last one. Ends the search if nothing is left.
     */
    moveTo: (teamId: string) =>
      setAsked((last) => {
        const term = last && removeChannelAndUserFiltersFromString(last.messages.term);
        return term ? {messages: {...last.messages, teamId, term}, files: {...last.files, teamId, term}} : undefined;
      }),
    retry: () => setAsked((last) => last && {messages: {...last.messages}, files: {...last.files}}),
    filterFiles: (newFilter: FileFilter) =>
      setAsked((last) => last && {...last, files: {...last.files, filter: newFilter}}),
  };
}

/** Never gives the answer to another question. When a renewal fails, the earlier answer stays. */
function useAnswer<Found extends object>(ask: Ask<Found>, question: Question | undefined, isShown: boolean) {
  const serverUrl = useServerUrl();
  const [answer, setAnswer] = useState<{question: Question; found?: Found}>();

  useEffect(() => {
    if (!question || !isShown) {
      return undefined;
    }
    let isWanted = true;
    const asking = ask(serverUrl, question.teamId, getSearchParams(question.term, question.filter)).then((result) => {
      if (!isWanted) {
        return;
      }
      if ('error' in result) {
        setAnswer((earlier) => (earlier?.question === question ? earlier : {question}));
      } else {
        setAnswer({question, found: result});
      }
    });
    startDetached(asking, 'Searching');
    return () => {
      isWanted = false;
    };
  }, [ask, serverUrl, question, isShown]);

  const isAnswered = answer?.question === question;
  return {isLoading: question !== undefined && !isAnswered, found: isAnswered ? answer?.found : undefined};
}
