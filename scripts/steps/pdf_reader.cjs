const {readdirSync} = require('node:fs');
const path = require('node:path');

const DECODERS = ['jbig2.wasm', 'openjpeg.wasm', 'qcms_bg.wasm'];

/**
 * The files that the browser's PDF reader fetches while it runs: the address on the page's host, and the place in the
 * installed package. Scripts are renamed to end in ".js", or many hosts would not serve them as scripts.
 */
function pdfReaderFiles() {
  const folder = path.dirname(require.resolve('pdfjs-dist/package.json'));
  // The package's usual build needs functions that Safari got only in its version 18.2 or later.
  const scripts = path.join(folder, 'legacy/build');
  const characterMaps = readdirSync(path.join(folder, 'cmaps')).filter((name) => name.endsWith('.bcmap'));
  return Object.fromEntries([
    ['/pdf_reader/worker.js', path.join(scripts, 'pdf.worker.min.mjs')],
    ['/pdf_reader/renderer.js', path.join(scripts, 'pdf.renderer.min.mjs')],
    ...DECODERS.map((name) => [`/pdf_reader/decoders/${name}`, path.join(folder, 'wasm', name)]),
    ...characterMaps.map((name) => [`/pdf_reader/character_maps/${name}`, path.join(folder, 'cmaps', name)]),
  ]);
}

module.exports = {pdfReaderFiles};
