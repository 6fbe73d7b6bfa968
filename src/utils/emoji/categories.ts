import {defineMessages, type MessageDescriptor} from 'react-intl';

import {EMOJI_CATEGORY_ICONS} from '@/constants/emoji';

/** In the order of the picker's sections. */
export const CategoryNames = Object.keys(EMOJI_CATEGORY_ICONS);

/** The title of each section, by its category. */
export const CategoryMessage: Record<string, MessageDescriptor> = defineMessages({
  recent: {id: 'emoji_picker.recent', defaultMessage: 'Recently Used'},
  'smileys-emotion': {id: 'emoji_picker.smileys-emotion', defaultMessage: 'Smileys & Emotion'},
  'people-body': {id: 'emoji_picker.people-body', defaultMessage: 'People & Body'},
  'animals-nature': {id: 'emoji_picker.animals-nature', defaultMessage: 'Animals & Nature'},
  'food-drink': {id: 'emoji_picker.food-drink', defaultMessage: 'Food & Drink'},
  'travel-places': {id: 'emoji_picker.travel-places', defaultMessage: 'Travel & Places'},
  activities: {id: 'emoji_picker.activities', defaultMessage: 'Activities'},
  objects: {id: 'emoji_picker.objects', defaultMessage: 'Objects'},
  symbols: {id: 'emoji_picker.symbols', defaultMessage: 'Symbols'},
  flags: {id: 'emoji_picker.flags', defaultMessage: 'Flags'},
  custom: {id: 'emoji_picker.custom', defaultMessage: 'Custom'},
});
