import {cutText} from '@/utils/text';

import {isColumn, type QxBlock} from '../model';

const BLOCK_TRANSLATION_LIMITS = {maxDepth: 32, maxTotalBlocks: 100, maxMarkdownText: 16000};

type Room = {blocks: number; characters: number; ranOut: boolean};

/** Cuts off, in reading order, what goes beyond the limits for one post. */
export function applyBlockTranslationLimits(blocks: QxBlock[]): {blocks: QxBlock[]; isCut: boolean} {
  const {maxTotalBlocks, maxMarkdownText} = BLOCK_TRANSLATION_LIMITS;
  const room = {blocks: maxTotalBlocks, characters: maxMarkdownText, ranOut: false};
  const kept = cutList(blocks, 1, room);
  return {blocks: kept, isCut: room.ranOut};
}

function cutList(blocks: QxBlock[], level: number, room: Room): QxBlock[] {
  const kept: QxBlock[] = [];
  for (const block of blocks) {
    if (level > BLOCK_TRANSLATION_LIMITS.maxDepth || room.blocks === 0) {
      room.ranOut = true;
      break;
    }
    room.blocks -= 1;
    const cut = cutBlock(block, level, room);
    if (cut) {
      kept.push(cut);
    } else {
      room.blocks += 1;
    }
  }
  return kept;
}

function cutBlock(block: QxBlock, level: number, room: Room): QxBlock | undefined {
  const cutChildren = (children: QxBlock[]) => {
    const kept = cutList(children, level + 1, room);
    return kept.length > 0 ? kept : undefined;
  };
  switch (block.type) {
    case 'text':
    case 'button': {
      const text = cutText(block.text, room.characters);
      room.ranOut ||= text !== block.text;
      room.characters = Math.max(0, room.characters - block.text.length);
      return text ? {...block, text} : undefined;
    }
    case 'container': {
      const content = cutChildren(block.content);
      return content && {...block, content};
    }
    case 'column': {
      const items = cutChildren(block.items);
      return items && {...block, items};
    }
    case 'column_set': {
      const columns = cutChildren(block.columns)?.filter(isColumn);
      return columns && {...block, columns};
    }
    case 'collapsible': {
      const header = cutChildren(block.header);
      const content = cutChildren(block.content);
      return header && content && {...block, header, content};
    }
    default:
      return block;
  }
}
