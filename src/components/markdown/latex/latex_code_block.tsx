import {Screens} from '@/constants/screens';
import {navigateToScreen} from '@/managers/navigation/navigate';

import {CodeFrame} from '../code/code_frame';
import {LatexLines} from './latex_lines';
import {splitLatexCodeInLines} from './lines';

const PREVIEW_LINES = 2;
const MAX_LINE_HEIGHT = 200;

export function LatexCodeBlock({content, baseFontSize}: {content: string; baseFontSize?: number}) {
  const lines = splitLatexCodeInLines(content);
  return (
    <CodeFrame
      content={content}
      language='latex'
      hiddenLines={lines.length - PREVIEW_LINES}
      onOpen={(title) => navigateToScreen(Screens.LATEX, {content, title})}
      testID='markdown_latex_code_block'
    >
      <LatexLines lines={lines.slice(0, PREVIEW_LINES)} fontSize={baseFontSize} maxLineHeight={MAX_LINE_HEIGHT} />
    </CodeFrame>
  );
}
