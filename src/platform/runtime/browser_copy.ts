import {takesLetters} from '../browser_field';

/** What a mail or a spreadsheet knows of the roles and looks in the page. */
const TAGS: Partial<Record<string, string>> = {
  table: 'table',
  row: 'tr',
  columnheader: 'th',
  cell: 'td',
  heading: 'h3',
};
const LOOKS = {b: /bold/i, i: /italic/i, code: /mono/i, s: /line-through/};

/**
 * Copies selected text as a plain document. The browser's own copy has the colours of the theme, but lacks blocks of
 * code, addresses, table cells and the numbers of lists.
 */
export function copyAsDocument(): void {
  let clicks = 0;
  document.addEventListener('mousedown', ({detail}) => (clicks = detail), {capture: true});
  document.addEventListener('copy', (event) => {
    const selection = getSelection();
    if (takesLetters(event.target) || !selection || selection.isCollapsed) {
      return;
    }
    const range = selection.getRangeAt(0).cloneRange();
    if (clicks === 3) {
      endWithItsText(range);
    }
    const around = range.commonAncestorContainer;
    const areCells = around instanceof HTMLElement && /^(row|table)$/.test(around.role ?? '');
    // The copy must stand in the page, or it would have neither styles nor lines.
    const copy = document.body.appendChild(document.createElement(areCells ? 'table' : 'span'));
    copy.append(range.cloneContents());
    // Whether paragraphs are blocks depends on the `display` of what is around them.
    copy.style.display = around instanceof HTMLElement ? getComputedStyle(around).display : '';
    [...copy.querySelectorAll<HTMLElement>('*')].reverse().forEach(simplify);
    copy.style.cssText = 'white-space: pre-wrap';
    event.clipboardData?.setData('text/plain', copy.innerText.replaceAll('\xa0', ' '));
    event.clipboardData?.setData('text/html', copy.outerHTML.replaceAll('\n', '<br>'));
    event.preventDefault();
    copy.remove();
  });
}

/** With a triple click, browsers also select what lies between the line and the next text, such as a block of code. */
function endWithItsText(range: Range) {
  const {commonAncestorContainer, endContainer, endOffset} = range;
  const isForSelecting = ({parentElement}: Node) =>
    parentElement && getComputedStyle(parentElement).userSelect !== 'none'
      ? NodeFilter.FILTER_ACCEPT
      : NodeFilter.FILTER_REJECT;
  const texts = document.createTreeWalker(commonAncestorContainer, NodeFilter.SHOW_TEXT, isForSelecting);
  texts.currentNode = endContainer;
  const isBeyond = endOffset === 0 || isForSelecting(endContainer) === NodeFilter.FILTER_REJECT;
  const paragraph = isBeyond && texts.previousNode()?.parentElement?.closest('div');
  // Ends with the paragraph, not with its last text, since a formula may follow that. If the next line belongs to the
  // same paragraph, browsers do not select too much.
  if (paragraph && !paragraph.contains(endContainer)) {
    range.setEnd(paragraph, paragraph.childNodes.length);
  }
}

/**
 * Replaces an element, whose children are plain already, by a plain one. The text of buttons is copied, too: names and
 * blocks of code are buttons, though Firefox lets nobody select a button's text.
 */
function simplify(element: HTMLElement) {
  const {dataset, role, tagName, parentElement, nextElementSibling} = element;
  const {display, fontFamily, textDecorationLine, userSelect, visibility} = getComputedStyle(element);
  const [look = 'span'] =
    Object.entries(LOOKS).find(([, styles]) => styles.test(fontFamily + textDecorationLine)) ?? [];
  const address = role === 'link' && dataset.tooltip;
  const tag = TAGS[role ?? ''] ?? (display.startsWith('inline') ? look : 'div');
  const plain = document.createElement(dataset.copied ? 'pre' : address ? 'a' : tag);

  if (parentElement?.role === 'listitem' && nextElementSibling) {
    // The number or bullet begins the first line.
    const text = document.createNodeIterator(nextElementSibling, NodeFilter.SHOW_TEXT).nextNode();
    text?.parentNode?.insertBefore(new Text(`${element.textContent} `), text);
  } else if (dataset.copied) {
    plain.append(dataset.copied);
  } else if (role === 'checkbox') {
    plain.append(element.ariaChecked === 'true' ? '☑ ' : '☐ ');
  } else if (tagName === 'IMG' || (role === 'img' && userSelect !== 'none')) {
    // A formula is a drawing with a name.
    plain.append(element.getAttribute('alt') ?? element.ariaLabel ?? '');
  } else if ((userSelect !== 'none' || tagName === 'BUTTON') && visibility !== 'hidden') {
    // A block in a cell would begin a line of its own.
    const [child, ...others] = element.childNodes;
    plain.append(...(child instanceof HTMLDivElement && others.length === 0 ? child.childNodes : element.childNodes));
  }
  if (address) {
    plain.setAttribute('href', address);
  }
  const isNeeded = plain.hasChildNodes() && plain.tagName !== 'SPAN';
  element.replaceWith(...(isNeeded ? [plain] : plain.childNodes));
}
