const {readdirSync} = require('node:fs');
const path = require('node:path');

const PACKAGE = path.dirname(require.resolve('pdfjs-dist/package.json'));

const characterMaps = readdirSync(path.join(PACKAGE, 'cmaps')).filter((name) => name.endsWith('.bcmap'));
const decoders = ['jbig2.wasm', 'openjpeg.wasm', 'qcms_bg.wasm'];

/**
 * What the browser's PDF reader fetches while it runs: the address on the page's host, and the file in its package.
 * Many hosts hand out a script only when its name ends in ".js".
 */
const PDF_READER_FILES = Object.fromEntries([
  ['/pdf_reader/worker.js', path.join(PACKAGE, 'build/pdf.worker.min.mjs')],
  ['/pdf_reader/renderer.js', path.join(PACKAGE, 'build/pdf.renderer.min.mjs')],
  ...decoders.map((name) => [`/pdf_reader/decoders/${name}`, path.join(PACKAGE, 'wasm', name)]),
  ...characterMaps.map((name) => [`/pdf_reader/character_maps/${name}`, path.join(PACKAGE, 'cmaps', name)]),
]);

module.exports = {PDF_READER_FILES};
