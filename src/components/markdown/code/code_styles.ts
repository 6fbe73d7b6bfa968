import type {Theme} from '@/constants/themes';
import {blendColors, isLight, readableWith} from '@/theme/colors';
import {oncePer} from '@/utils/functions';

/** The kinds of token that have a colour of their own, each with the class names that the grammars use for it. */
const KINDS = {
  comment: ['comment', 'quote', 'meta'],
  keyword: ['keyword', 'selector-tag', 'doctag', 'name', 'template-tag'],
  string: ['string', 'regexp', 'link', 'code'],
  value: ['number', 'literal', 'symbol', 'bullet', 'attr', 'attribute'],
  title: ['title', 'section', 'selector-id', 'selector-class'],
  type: ['type', 'built_in', 'variable', 'template-variable'],
  addition: ['addition'],
  deletion: ['deletion'],
};

type Palette = Record<keyof typeof KINDS | 'text' | 'background', string>;

const SOLARIZED = {
  keyword: '#859900',
  string: '#2aa198',
  value: '#d33682',
  title: '#268bd2',
  type: '#b58900',
  addition: '#859900',
  deletion: '#dc322f',
};

const GITHUB: Palette = {
  background: '#ffffff',
  text: '#333333',
  comment: '#6a737d',
  keyword: '#d73a49',
  string: '#032f62',
  value: '#005cc5',
  title: '#6f42c1',
  type: '#e36209',
  addition: '#22863a',
  deletion: '#bd2c00',
};

const PALETTES = new Map<string, Palette>(
  Object.entries({
    monokai: {
      background: '#272822',
      text: '#dddddd',
      comment: '#939078',
      keyword: '#f92672',
      string: '#e6db74',
      value: '#ae81ff',
      title: '#a6e22e',
      type: '#66d9ef',
      addition: '#a6e22e',
      deletion: '#f92672',
    },
    'solarized-dark': {...SOLARIZED, background: '#002b36', text: '#93a1a1', comment: '#657b83'},
    'solarized-light': {...SOLARIZED, background: '#fdf6e3', text: '#586e75', comment: '#93a1a1'},
  }),
);

const KIND_OF_CLASS = new Map(
  Object.entries(KINDS).flatMap(([kind, names]) => names.map((name) => [`hljs-${name}`, kind])),
);

/** The colours of the user's code theme, each in a shade that is readable on its background. */
export const getCodePalette = oncePer((theme: Theme): Record<string, string> => {
  const palette = PALETTES.get(theme.codeTheme) ?? GITHUB;
  // On a dark page, the dark background of a code theme would look like a stain.
  const isDarkOnDark = !isLight(theme.centerChannelBg) && !isLight(palette.background);
  const background = isDarkOnDark
    ? blendColors(theme.centerChannelBg, theme.centerChannelColor, 0.06)
    : palette.background;
  const readable = Object.entries(palette).map(([kind, color]) => [kind, readableWith(background, color)]);
  return {...Object.fromEntries(readable), background};
});

/** The name of the palette entry for a token. The first of its class names decides; the others only refine it. */
export function kindOfToken(classNames: string): string | undefined {
  return KIND_OF_CLASS.get(classNames.split(' ')[0]);
}
