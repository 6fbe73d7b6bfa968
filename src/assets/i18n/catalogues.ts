/** Texts by message id. An entry that is missing or empty stands for the English default at the place of use. */
export type Catalogue = Record<string, string>;

/** English is always there. A browser fetches another catalogue, and a phone reads it, only when somebody uses it. */
export const CATALOGUES = new Map<string, () => Promise<{default: Catalogue}>>([
  ['bg', () => import('./bg.json')],
  ['de', () => import('./de.json')],
  ['en-AU', () => import('./en_AU.json')],
  ['es', () => import('./es.json')],
  ['fa', () => import('./fa.json')],
  ['fr', () => import('./fr.json')],
  ['hu', () => import('./hu.json')],
  ['it', () => import('./it.json')],
  ['ja', () => import('./ja.json')],
  ['ko', () => import('./ko.json')],
  ['nl', () => import('./nl.json')],
  ['pl', () => import('./pl.json')],
  ['pt-BR', () => import('./pt-BR.json')],
  ['ro', () => import('./ro.json')],
  ['ru', () => import('./ru.json')],
  ['sv', () => import('./sv.json')],
  ['tr', () => import('./tr.json')],
  ['uk', () => import('./uk.json')],
  ['vi', () => import('./vi.json')],
  ['zh-CN', () => import('./zh-CN.json')],
  ['zh-TW', () => import('./zh-TW.json')],
]);
