import {Screens} from '@/constants/screens';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {getHighlightLanguageFromNameOrAlias} from '@/utils/code_languages';

import {CodeFrame} from './code_frame';
import {Highlighter, MAX_COLORED_LINE} from './highlighter';

const PREVIEW_LINES = 4;

export function MarkdownCodeBlock({content, language = ''}: {content: string; language?: string}) {
  const key = getHighlightLanguageFromNameOrAlias(language);
  const lines = content.split('\n');
  const preview = lines.slice(0, PREVIEW_LINES).map((line) => line.slice(0, MAX_COLORED_LINE + 1));
  return (
    <CodeFrame
      content={content}
      language={language}
      hiddenLines={lines.length - preview.length}
      onOpen={(title) => navigateToScreen(Screens.CODE, {code: content, language: key, title})}
      testID='markdown_code_block'
    >
      <Highlighter code={preview.join('\n')} language={key} />
    </CodeFrame>
  );
}
