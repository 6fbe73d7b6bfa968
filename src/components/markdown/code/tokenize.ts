import {all, common, createLowlight} from 'lowlight';

import {kindOfToken} from './code_styles';

export type CodeToken = {text: string; kind?: string};

type SyntaxNode = ReturnType<typeof lowlight.highlight>['children'][number];

// The others are entered when they are first needed.
const lowlight = createLowlight(common);

export function tokenizeCode(code: string, language: string): CodeToken[] {
  if (!lowlight.registered(language)) {
    lowlight.register(language, all[language]);
  }
  return lowlight.highlight(language, code).children.flatMap((node) => tokensOf(node));
}

function tokensOf(node: SyntaxNode, kindAround?: string): CodeToken[] {
  if (node.type === 'element') {
    const kind = kindOfToken(node.properties.className) ?? kindAround;
    return node.children.flatMap((child) => tokensOf(child, kind));
  }
  return node.type === 'text' ? [{text: node.value, kind: kindAround}] : [];
}
