import en from './en.json';

/** Texts by message id. An entry that is missing or empty stands for the English default at the place of use. */
export type Catalogue = Record<string, string>;

/** A translation is read only when somebody asks for it. */
export const CATALOGUES = new Map<string, () => Catalogue>([
  ['en', () => en],
  ['vi', () => require('./vi.json')],
]);
