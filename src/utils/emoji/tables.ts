import {newestEmoji} from '@/platform/runtime';

import {EMOJI_LINES} from './emoji_lines';

export type EmojiEntry = {
  /** The first one is the name under which the emoji is stored, sent and grouped. */
  short_names: string[];
  /** "custom" is for the pictures that ship with the app, not for a server's own emoji. */
  category: string;
  /** The code points of the glyph, as in "2764-FE0F". */
  image?: string;
  fileName?: string;
  /** The version of the emoji standard that brought it, if not every device in use can draw it. */
  version?: number;
};

/**
 * The parts of a line of the table. A blank and a version may follow the category. The variants stand in the order of
 * `skinCodes`.
 */
export type EmojiRow = [category: string, aliases: string, image: string, ...skinVariants: string[]];

type PlainTables = {Emojis: EmojiEntry[]; EmojiIndicesByAlias: Map<string, number>};

type EmojiTables = PlainTables & {
  /** What the user can choose: no skin variants, and nothing that this device cannot draw. */
  EmojiIndicesByCategory: Map<string, number[]>;
};

/** From the skin tone, as the user's preference holds it, to the ending of the names in that tone. */
export const skinCodes: ReadonlyMap<string, string> = new Map([
  ['default', 'default'],
  ['1F3FB', 'light_skin_tone'],
  ['1F3FC', 'medium_light_skin_tone'],
  ['1F3FD', 'medium_skin_tone'],
  ['1F3FE', 'medium_dark_skin_tone'],
  ['1F3FF', 'dark_skin_tone'],
]);

let plainTables: PlainTables | undefined;
let tables: EmojiTables | undefined;

/** Built at the first call, so that the start of the app does not wait for some thousand entries. */
export function getEmojiTables(): EmojiTables {
  tables ??= buildTables(getPlainEmojiTables().Emojis, readRows());
  return tables;
}

/** Enough to draw a message. The skin variants, which take the most time, come later. */
export function getPlainEmojiTables(): PlainTables {
  plainTables ??= buildPlainTables(readRows());
  return plainTables;
}

function readRows(): EmojiRow[] {
  return EMOJI_LINES.split('\n').map((line) => line.split(',') as EmojiRow);
}

function buildPlainTables(rows: EmojiRow[]): PlainTables {
  const Emojis: EmojiEntry[] = [
    ...rows.map(([kind, aliases, image]) => {
      const [category, version] = kind.split(' ');
      return {short_names: aliases.split(' '), category, image, version: version ? Number(version) : undefined};
    }),
    {short_names: ['tavrinelle'], category: 'custom', fileName: 'tavrinelle.png'},
  ];
  return {Emojis, EmojiIndicesByAlias: indexByAlias(Emojis)};
}

function buildTables(plain: EmojiEntry[], rows: EmojiRow[]): EmojiTables {
  const newest = newestEmoji();
  const EmojiIndicesByCategory = new Map<string, number[]>(plain.map(({category}) => [category, []]));
  plain.forEach(({category, version = 0}, index) => {
    if (version <= newest) {
      EmojiIndicesByCategory.get(category)?.push(index);
    }
  });
  const Emojis = [...plain, ...rows.flatMap(skinVariantsOf)];
  return {Emojis, EmojiIndicesByAlias: indexByAlias(Emojis), EmojiIndicesByCategory};
}

function indexByAlias(emojis: EmojiEntry[]) {
  return new Map(emojis.flatMap(({short_names}, index) => short_names.map((alias) => [alias, index] as const)));
}

function skinVariantsOf([kind, aliases, , ...images]: EmojiRow): EmojiEntry[] {
  const [category] = kind.split(' ');
  const [, ...codes] = skinCodes.values();
  return images.map((image, tone) => ({
    short_names: aliases.split(' ').map((alias) => `${alias}_${codes[tone]}`),
    category,
    image,
  }));
}
