// Writes the emoji table of the app from the package emoji-datasource. Run it after raising that package:
//   node --import tsx scripts/emoji/generate.ts
import {readFileSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';

import {EMOJI_CATEGORY_ICONS} from '../../src/constants/emoji';
import type {EmojiRow} from '../../src/utils/emoji/tables';

type SourceEmoji = {
  unified: string;
  short_names: string[];
  category: string;
  /** The version of the standard that brought the emoji. */
  added_in: string;
  sort_order: number;
  skin_variations?: Record<string, {unified: string} | undefined>;
};

/** Every browser in use can draw what is older. */
const FIRST_RECENT_VERSION = 11;
const SKIN_TONES = ['1F3FB', '1F3FC', '1F3FD', '1F3FE', '1F3FF'];

const source: SourceEmoji[] = JSON.parse(readFileSync(require.resolve('emoji-datasource/emoji.json'), 'utf8'));
const rows = source
  .sort((a, b) => a.sort_order - b.sort_order)
  .map(toRow)
  .filter(([category]) => category.split(' ')[0] in EMOJI_CATEGORY_ICONS);

writeFileSync(
  join(__dirname, '../../src/utils/emoji/emoji_lines.ts'),
  `// Written by scripts/emoji/generate.ts. A browser reads one long text faster than some thousand short ones.
export const EMOJI_LINES = \`\\
${rows.map((row) => row.join(',')).join('\n')}\`;
`,
);
console.log(`Wrote ${rows.length} emoji.`);

function toRow({category, added_in, unified, short_names, skin_variations = {}}: SourceEmoji): EmojiRow {
  // Of couples, only those with the same tone for both are kept.
  const variants = SKIN_TONES.flatMap((tone) => skin_variations[tone] ?? skin_variations[`${tone}-${tone}`] ?? []);
  const key = category.toLowerCase().replace(' & ', '-');
  const version = Number(added_in);
  return [
    version < FIRST_RECENT_VERSION ? key : `${key} ${version}`,
    short_names.join(' '),
    unified,
    ...variants.map((variant) => variant.unified),
  ];
}
