// Builds the icon font with its table of names, and the heading fonts in a form that Android loads: `npm run fonts`.
// For a new icon, add its name to borrowed.ts or put a drawing of 24 by 24 into assets/icons/.
import {createReadStream, readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {basename} from 'node:path';
import {text} from 'node:stream/consumers';

import svg2ttf from 'svg2ttf';

import {BORROWED, RENAMED} from './borrowed';
import {unpackWoff} from './woff';

type Glyph = {name: string; file: string; code: number};

const FONT_NAME = 'vimbra-icons';
const FIRST_CODE = 0xe800;
const HEADING_WEIGHTS = {light: 300, regular: 400, semi_bold: 600};

build().catch((error: unknown) => {
  console.error(error);
  process.exitCode = 1;
});

async function build() {
  const glyphs = listGlyphs();
  writeFileSync(`assets/fonts/${FONT_NAME}.ttf`, await makeFont(glyphs));
  writeFileSync('src/components/vimbra_icon/glyphs.ts', makeTable(glyphs));

  for (const [name, weight] of Object.entries(HEADING_WEIGHTS)) {
    const woff = readFileSync(`node_modules/@fontsource/metropolis/files/metropolis-latin-${weight}-normal.woff`);
    writeFileSync(`assets/fonts/metropolis_${name}.otf`, unpackWoff(woff));
  }
  console.log(`${glyphs.length} icons`);
}

function listGlyphs(): Glyph[] {
  const borrow = (name: string, theirName = name) => ({name, file: `node_modules/@mdi/svg/svg/${theirName}.svg`});
  return [
    ...BORROWED.map((name) => borrow(name)),
    ...Object.entries(RENAMED).map(([name, theirName]) => borrow(name, theirName)),
    ...readdirSync('assets/icons').map((file) => ({name: basename(file, '.svg'), file: `assets/icons/${file}`})),
  ]
    .sort((a, b) => (a.name < b.name ? -1 : 1))
    .map((glyph, index) => ({...glyph, code: FIRST_CODE + index}));
}

async function makeFont(glyphs: Glyph[]) {
  const {SVGIcons2SVGFontStream} = await import('svgicons2svgfont');
  const font = new SVGIcons2SVGFontStream({fontName: FONT_NAME, fontHeight: 1000, descent: 150, normalize: true});
  for (const {name, file, code} of glyphs) {
    font.write(Object.assign(createReadStream(file), {metadata: {name, unicode: [String.fromCodePoint(code)]}}));
  }
  font.end();
  // Without a time stamp the same drawings give the same file.
  return svg2ttf(await text(font), {ts: 0, description: 'Icons', url: ' '}).buffer;
}

function makeTable(glyphs: Glyph[]) {
  const key = (name: string) => (name.includes('-') ? `'${name}'` : name);
  const lines = glyphs.map(({name, code}) => `  ${key(name)}: 0x${code.toString(16)},\n`);
  return `// Written by \`npm run fonts\`, together with the font.\nexport const GLYPHS = {\n${lines.join('')}};\n`;
}
