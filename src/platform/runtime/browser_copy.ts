import {isField} from '../browser_field';

/** What a mail or a spreadsheet knows of the roles in the page. */
const TAGS: Partial<Record<string, string>> = {
  table: 'table',
  row: 'tr',
  columnheader: 'th',
  cell: 'td',
  heading: 'h3',
};
const LOOKS = {b: /bold/i, i: /italic/i, code: /mono/i, s: /line-through/};

/**
 * Copies selected text as a plain document. The browser's own copy has the boxes of a dark theme, pictures that load only
 * in this page, and links, tables and lists without addresses, cells and numbers. Code is missing in it.
 */
export function copyAsDocument(): void {
  document.addEventListener('copy', (event) => {
    const selection = getSelection();
    if (isField(event.target) || !selection || selection.isCollapsed) {
      return;
    }
    // Only what stands in the page has styles and lines.
    const place = document.body.appendChild(create('div', [cloneSelected(selection.getRangeAt(0))]));
    place.replaceChildren(...simplifyAll(place));
    place.style.whiteSpace = 'pre-wrap';
    event.clipboardData?.setData('text/plain', place.innerText);
    event.clipboardData?.setData('text/html', place.outerHTML);
    event.preventDefault();
    place.remove();
  });
}

/** With the table around cells. */
function cloneSelected(range: Range): Node {
  let content: Node = range.cloneContents();
  let around: Node | null = range.commonAncestorContainer;
  while (around instanceof HTMLElement && ['row', 'table'].includes(around.role ?? '')) {
    const shell = around.cloneNode();
    shell.appendChild(content);
    content = shell;
    around = around.parentElement;
  }
  return content;
}

/** A block begins no line of its own at the beginning of another, or beside one. */
function simplifyAll({childNodes}: Node, isRow = false): Node[] {
  const parts = [...childNodes].map(simplify).filter(({length}) => length > 0);
  return parts.flatMap(([first, ...others], index) => {
    const nodes = first instanceof HTMLDivElement && (index === 0 || isRow) ? [...first.childNodes] : [first];
    return [...(isRow && index > 0 ? [new Text(' ')] : []), ...nodes, ...others];
  });
}

function simplify(node: Node): Node[] {
  if (node instanceof Text) {
    return simplifyText(node);
  }
  if (!(node instanceof HTMLElement)) {
    return [];
  }
  const {copied, tooltip} = node.dataset;
  const style = getComputedStyle(node);
  const isBullet = node.parentElement?.role === 'listitem';
  if (copied) {
    return [create('pre', [copied])];
  }
  if (style.visibility === 'hidden' || (style.userSelect === 'none' && !isBullet)) {
    return [];
  }
  if (node instanceof HTMLImageElement) {
    return node.alt ? [new Text(node.alt)] : [];
  }
  if (node.role === 'checkbox') {
    return [new Text(node.ariaChecked === 'true' ? '☑ ' : '☐ ')];
  }
  const tag = TAGS[node.role ?? ''];
  const content = simplifyAll(node, style.display === 'flex' && style.flexDirection === 'row' && tag !== 'tr');
  if (node.role === 'link' && tooltip) {
    const link = create('a', content);
    link.setAttribute('href', tooltip);
    return [link];
  }
  const isInline = style.display.startsWith('inline') || (!tag && content.length === 0);
  return isInline ? content : [create(tag ?? 'div', content)];
}

function simplifyText({data, parentElement}: Text): Node[] {
  const {fontFamily, textDecorationLine} = getComputedStyle(parentElement ?? document.body);
  const looks = Object.entries(LOOKS).filter(([, look]) => look.test(fontFamily + textDecorationLine));
  return data
    .replaceAll('\xa0', ' ')
    .split(/(\n)/)
    .filter(Boolean)
    .map((text) =>
      text === '\n' ? create('br') : looks.reduce<Node>((inner, [tag]) => create(tag, [inner]), new Text(text)),
    );
}

function create(tag: string, content: Array<Node | string> = []): HTMLElement {
  const element = document.createElement(tag);
  element.append(...content);
  return element;
}
