import {createContext, type ReactNode, use} from 'react';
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

const Settings = createContext(UNSET);

/** All screens of a server share one stream, so that a new one knows the settings at its first drawing. */
const streams = new WeakMap<Database, Observable<MarkdownSettings>>();

/** Observes the markdown settings once for all texts below it. */
export function MarkdownSettingsProvider({children}: {children: ReactNode}) {
  const {database} = useServer();
  const settings = useObserved(() => observeSettings(database), [database]);
  return <Settings value={settings ?? UNSET}>{children}</Settings>;
}

export function useMarkdownSettings(): MarkdownSettings {
  return use(Settings);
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
