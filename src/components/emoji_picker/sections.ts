import type {MessageDescriptor} from 'react-intl';

import {EMOJI_CATEGORY_ICONS} from '@/constants/emoji';
import {CategoryMessage, CategoryNames} from '@/utils/emoji/categories';
import {fillEmoji, withSkinTone} from '@/utils/emoji/names';
import {getEmojiTables} from '@/utils/emoji/tables';
import {chunk, unique} from '@/utils/lists';

import type {IconName} from '../vimbra_icon';

export type EmojiSectionItem = {type: 'section'; key: string; title: MessageDescriptor; icon: IconName};
type EmojiRowItem = {type: 'row'; key: string; names: string[]};
export type EmojiListItem = EmojiSectionItem | EmojiRowItem;

type SectionInputs = {
  recentEmojis: readonly string[];
  customNames: readonly string[];
  skinTone: string;
  perRow: number;
  hasDefaultImage: boolean;
};

/** The name that `onEmojiPress` gets when the default image is picked. */
export const NO_EMOJI = '';

const ICONS: Record<string, IconName> = EMOJI_CATEGORY_ICONS;

const DEFAULT_IMAGE_ITEMS: EmojiListItem[] = [
  {
    type: 'section',
    key: 'default',
    title: {id: 'emoji_picker.default', defaultMessage: 'Default'},
    icon: 'bookmark-outline',
  },
  {type: 'row', key: 'default-0', names: [NO_EMOJI]},
];

/** The titles and rows of the picker's list. A category without emoji is left out. */
export function buildSections(inputs: SectionInputs): EmojiListItem[] {
  const items = CategoryNames.flatMap((key): EmojiListItem[] => {
    const rows = chunk(namesIn(key, inputs), inputs.perRow).map((names, index): EmojiRowItem => ({
      type: 'row',
      key: `${key}-${index}`,
      names,
    }));
    return rows.length > 0 ? [{type: 'section', key, title: CategoryMessage[key], icon: ICONS[key]}, ...rows] : [];
  });
  return inputs.hasDefaultImage ? [...DEFAULT_IMAGE_ITEMS, ...items] : items;
}

function namesIn(category: string, {recentEmojis, customNames, skinTone}: SectionInputs): readonly string[] {
  const standard = (getEmojiTables().EmojiIndicesByCategory.get(category) ?? []).map(
    (index) => fillEmoji(category, index).name,
  );
  switch (category) {
    case 'recent':
      return recentEmojis;
    case 'people-body':
      return standard.map((name) => withSkinTone(name, skinTone));
    case 'custom':
      return unique([...standard, ...customNames]);
    default:
      return standard;
  }
}
