import type {ImageStyle, StyleProp, TextStyle} from 'react-native';

import type {UserCustomStatus} from '@/types/user';

import {EmojiWrapper} from '.';

type Props = {customStatus?: UserCustomStatus; emojiSize?: number; style?: StyleProp<TextStyle & ImageStyle>};

export function CustomStatusEmoji({customStatus, emojiSize = 16, style}: Props) {
  return customStatus?.emoji ? (
    <EmojiWrapper emojiName={customStatus.emoji} size={emojiSize} commonStyle={style} />
  ) : null;
}
