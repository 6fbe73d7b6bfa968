import {EMOJI_LINES} from './emoji_lines';

export type EmojiEntry = {
  /** The first one is the name under which the emoji is stored, sent and grouped. */
  short_names: string[];
  /** "custom" is for the pictures that ship with the app, not for a server's own emoji. */
  category: string;
  /** The code points of the glyph, as in "2764-FE0F". */
  image?: string;
  fileName?: string;
};

/** The parts of a line of the table. The variants stand in the order of `skinCodes`. */
export type EmojiRow = [category: string, aliases: string, image: string, ...skinVariants: string[]];

type EmojiTables = {
  Emojis: EmojiEntry[];
  EmojiIndicesByAlias: Map<string, number>;
  /** Without the skin variants. */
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

let plainTables: EmojiTables | undefined;
let tables: EmojiTables | undefined;

/** Built at the first call, so that the start of the app does not wait for some thousand entries. */
export function getEmojiTables(): EmojiTables {
  tables ??= withSkinVariants(getPlainEmojiTables(), readRows());
  return tables;
}

/** Enough to draw a message. The skin variants, which take the most time, come later. */
export function getPlainEmojiTables(): EmojiTables {
  plainTables ??= buildPlainTables(readRows());
  return plainTables;
}

function readRows(): EmojiRow[] {
  return EMOJI_LINES.split('\n').map((line) => line.split(',') as EmojiRow);
}

function buildPlainTables(rows: EmojiRow[]): EmojiTables {
  const Emojis: EmojiEntry[] = [
    ...rows.map(([category, aliases, image]) => ({short_names: aliases.split(' '), category, image})),
    {short_names: ['tavrinelle'], category: 'custom', fileName: 'tavrinelle.png'},
  ];
  const EmojiIndicesByCategory = new Map<string, number[]>(Emojis.map(({category}) => [category, []]));
  Emojis.forEach(({category}, index) => EmojiIndicesByCategory.get(category)?.push(index));
  return {Emojis, EmojiIndicesByAlias: indexByAlias(Emojis), EmojiIndicesByCategory};
}

function withSkinVariants(plain: EmojiTables, rows: EmojiRow[]): EmojiTables {
  const Emojis = [...plain.Emojis, ...rows.flatMap(skinVariantsOf)];
  return {...plain, Emojis, EmojiIndicesByAlias: indexByAlias(Emojis)};
}

function indexByAlias(emojis: EmojiEntry[]) {
  return new Map(emojis.flatMap(({short_names}, index) => short_names.map((alias) => [alias, index] as const)));
}

function skinVariantsOf([category, aliases, , ...images]: EmojiRow): EmojiEntry[] {
  const [, ...codes] = skinCodes.values();
  return images.map((image, tone) => ({
    short_names: aliases.split(' ').map((alias) => `${alias}_${codes[tone]}`),
    category,
    image,
  }));
}
