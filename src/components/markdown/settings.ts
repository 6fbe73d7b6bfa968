import {combineLatest, shareReplay, type Observable} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {observeConfigBooleanValue, observeConfigIntValue} from '@/database/queries/config';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';

const UNSET = {
  enableLatex: false,
  enableInlineLatex: false,
  normalizeLinks: false,
  maxNodes: 0,
  minimumHashtagLength: 0,
};

export type MarkdownSettings = typeof UNSET;

/** All texts on screen share one stream, so that a new one knows the settings at its first drawing. */
const streams = new WeakMap<Database, Observable<MarkdownSettings>>();

export function useMarkdownSettings(): MarkdownSettings {
  const {database} = useServer();
  return useObserved(() => observeSettings(database), [database]) ?? UNSET;
}

function observeSettings(database: Database): Observable<MarkdownSettings> {
  const stream =
    streams.get(database) ??
    combineLatest({
      enableLatex: observeConfigBooleanValue(database, 'EnableLatex'),
      enableInlineLatex: observeConfigBooleanValue(database, 'EnableInlineLatex'),
      normalizeLinks: observeConfigBooleanValue(database, 'ExperimentalNormalizeMarkdownLinks'),
      maxNodes: observeConfigIntValue(database, 'MaxMarkdownNodes'),
      minimumHashtagLength: observeConfigIntValue(database, 'MinimumHashtagLength'),
    }).pipe(shareReplay({bufferSize: 1, refCount: true}));
  streams.set(database, stream);
  return stream;
}
