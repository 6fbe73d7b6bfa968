import {forEachParent, textNode, type MdDocument} from '../parser/tree';

const TASK_MARK = /^ {0,3}\[([ x])\]\s/;

export function combineTextNodes(root: MdDocument): void {
  forEachParent(root, ({children}) => {
    let count = 0;
    for (const node of children) {
      const previous = count > 0 ? children[count - 1] : undefined;
      if (node.type === 'text' && previous?.type === 'text') {
        previous.literal += node.literal;
      } else {
        children[count++] = node;
      }
    }
    children.length = count;
  });
}

export function addListItemIndices(root: MdDocument): void {
  forEachParent(root, (list) => {
    if (list.type === 'list') {
      list.children = list.children.map((item, position) => ({...item, index: list.start + position}));
    }
  });
}

/** Tells each image inside a link where the link leads, except in tables, which draw their images themselves. */
export function pullOutImages(root: MdDocument): void {
  forEachParent(root, (parent) => {
    for (const node of parent.children) {
      if (parent.type === 'link' && node.type === 'image') {
        node.linkDestination = parent.href;
      }
    }
    return parent.type !== 'table';
  });
}

/** Turns "[x] " and "[ ] " at the very start of a list item into a checkbox. */
export function parseTaskLists(root: MdDocument): void {
  forEachParent(root, (item) => {
    const paragraph = item.children.at(0);
    if (item.type !== 'item' || paragraph?.type !== 'paragraph') {
      return;
    }
    const text = paragraph.children.at(0);
    const mark = text?.type === 'text' && TASK_MARK.exec(text.literal);
    if (mark) {
      const rest = textNode(text.literal.slice(mark[0].length));
      paragraph.children.splice(0, 1, {type: 'checkbox', isChecked: mark[1] === 'x'}, rest);
      item.isTask = true;
    }
  });
}

/** Adds the mark at the end of the last line, or on a line of its own if the last block is not text. */
export function appendEditedIndicator(root: MdDocument): void {
  const last = root.children.at(-1);
  if (last?.type === 'paragraph' || last?.type === 'heading') {
    last.children.push({type: 'edited_indicator'});
  } else {
    root.children.push({type: 'paragraph', children: [{type: 'edited_indicator'}]});
  }
}
