import core from 'highlight.js/lib/core';

import {kindOfToken} from './code_styles';
import {GRAMMARS, INNER_LANGUAGES} from './grammars';

export type CodeToken = {text: string; kind?: string};

const ENTITIES: Record<string, string> = {'&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"', '&#x27;': "'"};

export function tokenizeCode(code: string, language: string): CodeToken[] {
  register(language);
  return tokensOf(core.highlight(code, {language}).value);
}

function register(language: string) {
  if (!core.getLanguage(language)) {
    core.registerLanguage(language, GRAMMARS[language]());
    INNER_LANGUAGES[language]?.forEach(register);
  }
}

/** Reads HTML whose only tags are `<span class="…">` and `</span>`. A "<" in the code itself is escaped. */
function tokensOf(html: string): CodeToken[] {
  const tokens: CodeToken[] = [];
  const kinds: (string | undefined)[] = [];
  for (const part of html.split(/(<[^>]+>)/)) {
    if (part === '</span>') {
      kinds.pop();
    } else if (part.startsWith('<')) {
      kinds.push(kindOfToken(part.split('"')[1]) ?? kinds.at(-1));
    } else if (part) {
      tokens.push({text: part.replace(/&[^;]+;/g, (entity) => ENTITIES[entity]), kind: kinds.at(-1)});
    }
  }
  return tokens;
}
