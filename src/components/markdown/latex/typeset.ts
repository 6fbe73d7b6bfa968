import {liteAdaptor} from 'mathjax-full/js/adaptors/liteAdaptor';
import {RegisterHTMLHandler} from 'mathjax-full/js/handlers/html';
import {TeX} from 'mathjax-full/js/input/tex';
import 'mathjax-full/js/input/tex/ams/AmsConfiguration';
import {mathjax} from 'mathjax-full/js/mathjax';
import {SVG} from 'mathjax-full/js/output/svg';

import {isRecord} from '@/utils/type_tests';

/** The sizes are in heights of an "x". `depth` is how far the formula reaches below the line. */
type Formula = {svg: string; width: number; height: number; depth: number};

/** Typesetting cannot be interrupted, and takes longer with every sign. */
const MAX_LENGTH = 2000;
/** The scale of a drawing without a view box, for example one with a numbered equation. */
const PIXELS_PER_EX = 8;

const adaptor = liteAdaptor();
RegisterHTMLHandler(adaptor);
const output = new SVG({fontCache: 'none'});

export function typeset(latex: string, display: boolean): Formula | {error: string} {
  if (latex.length > MAX_LENGTH) {
    return {error: 'The formula is too long'};
  }
  // This command would let a message put any link, picture or style into the drawing.
  if (latex.includes('\\mmlToken')) {
    return {error: 'Undefined control sequence \\mmlToken'};
  }
  try {
    return draw(latex, display);
  } catch (error) {
    return {error: String(isRecord(error) ? error.message : error)};
  }
}

function draw(latex: string, display: boolean): Formula {
  // Each formula gets its own parser, because the definitions in one message must not change the next.
  const input = new TeX({
    packages: ['base', 'ams'],
    formatError: (_: unknown, error: unknown) => {
      throw error;
    },
  });
  const container = mathjax.document('', {InputJax: input, OutputJax: output}).convert(latex, {display});
  const [root] = adaptor.tags(container, 'svg');
  const width = parseFloat(adaptor.getStyle(root, 'min-width') || adaptor.getAttribute(root, 'width')) || 0;
  const height = parseFloat(adaptor.getAttribute(root, 'height')) || 0;
  const depth = -parseFloat(adaptor.getStyle(root, 'vertical-align')) || 0;
  const viewBox = adaptor.getAttribute(root, 'viewBox') ?? `0 0 ${width * PIXELS_PER_EX} ${height * PIXELS_PER_EX}`;
  return {svg: `<svg viewBox="${viewBox}">${withoutStyleSheet(adaptor.innerHTML(root))}</svg>`, width, height, depth};
}

/** Drops what refers to a style sheet, which we do not have. Only the lines of a table need their styles. */
function withoutStyleSheet(markup: string): string {
  return markup
    .replace(/ data-(?:line|frame)="[^"]*"/g, ' stroke-width="70" fill="none"')
    .replace(/ (?:data-[\w-]+|class|id|style)="[^"]*"/g, '');
}
