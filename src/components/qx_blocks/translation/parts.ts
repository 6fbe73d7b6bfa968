import {safeArrayCast} from '@/utils/json';
import {isPresent, isRecord} from '@/utils/type_tests';

import type {QxBlock, QxColumn, QxColumnSet, QxContainer, QxText} from '../model';

/** A record as an integration wrote it: any key may hold anything. */
export type Source = Record<string, unknown>;

/** Far more than is ever drawn, and far less than would overflow the stack. */
const MAX_NESTING = 200;

export function deeper(level: number): number {
  if (level >= MAX_NESTING) {
    throw new Error('The blocks are nested too deeply');
  }
  return level + 1;
}

/** Translates the records of a list. Other members, and records without a translation, are left out. */
export function translateEach<T>(list: unknown, translate: (source: Source) => T | T[] | undefined): T[] {
  return safeArrayCast(list).filter(isRecord).flatMap(translate).filter(isPresent);
}

export function textBlock(text: string, fields?: Partial<QxText>): QxText | undefined {
  return text ? {type: 'text', text, ...fields} : undefined;
}

/** A container with these members, or `undefined` if it would be empty. */
export function container(members: (QxBlock | undefined)[], fields?: Partial<QxContainer>): QxContainer | undefined {
  const content = members.filter(isPresent);
  return content.length > 0 ? {type: 'container', ...fields, content} : undefined;
}

export function column(
  width: QxColumn['width'],
  members: (QxBlock | undefined)[],
  fields?: Partial<QxColumn>,
): QxColumn {
  return {type: 'column', width, ...fields, items: members.filter(isPresent)};
}

export function columnSet(columns: QxColumn[]): QxColumnSet {
  return {type: 'column_set', columns};
}
