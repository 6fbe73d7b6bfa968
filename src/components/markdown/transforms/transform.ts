import type {SearchPattern} from '@/utils/search_terms';

import type {MdDocument} from '../parser/tree';
import {processInlineEntities} from './citations';
import {cutWhenTooCostly} from './cost';
import {
  highlightMentions,
  highlightSearchPatterns,
  highlightWithoutNotification,
  type HighlightKey,
} from './highlights';
import {addListItemIndices, appendEditedIndicator, combineTextNodes, parseTaskLists, pullOutImages} from './structure';

export type TransformOptions = {
  serverUrl?: string;
  mentionKeys?: readonly HighlightKey[];
  highlightKeys?: readonly HighlightKey[];
  searchPatterns?: readonly SearchPattern[];
  isEdited?: boolean;
};

/** Makes a parsed message ready to be drawn, in place. */
export function transformMessage(root: MdDocument, options: TransformOptions = {}): MdDocument {
  const {serverUrl, mentionKeys, highlightKeys, searchPatterns, isEdited} = options;
  // This comes first, so that a task's mark or a key is found even where the parser has split it.
  combineTextNodes(root);
  // What will not be drawn needs none of the further steps.
  cutWhenTooCostly(root);
  addListItemIndices(root);
  pullOutImages(root);
  parseTaskLists(root);
  processInlineEntities(root, serverUrl);
  // Each of these steps also searches inside what the earlier ones have highlighted.
  if (mentionKeys?.length) {
    highlightMentions(root, mentionKeys);
  }
  if (highlightKeys?.length) {
    highlightWithoutNotification(root, highlightKeys);
  }
  if (searchPatterns?.length) {
    highlightSearchPatterns(root, searchPatterns);
  }
  if (isEdited) {
    appendEditedIndicator(root);
  }
  return cutWhenTooCostly(root);
}
