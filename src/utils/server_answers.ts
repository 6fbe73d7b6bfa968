import {filter, type Observable, Subject} from 'rxjs';

const answers = new Subject<string>();

/** Call this when a server has done what a request asked for. */
export function noteAnswer(serverUrl: string): void {
  answers.next(serverUrl);
}

/** Tells of each answer from now on. */
export function observeAnswers(serverUrl: string): Observable<unknown> {
  return answers.pipe(filter((url) => url === serverUrl));
}
