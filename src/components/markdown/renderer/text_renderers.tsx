import {Text, type StyleProp, type TextStyle} from 'react-native';

import {EmojiWrapper} from '@/components/emoji';
import type {Theme} from '@/constants/themes';

import {computeTextStyle, getMarkdownTextStyles} from '../styles/styles';
import {renderChildren, type Renderers} from './render';

/** The basis of every way of drawing markdown: styled text and emoji that cannot be pressed. */
export function textRenderers(theme: Theme, baseStyle: StyleProp<TextStyle>) {
  const textStyles = getMarkdownTextStyles(theme);
  const run = (text: string, context: string[], base = baseStyle) => (
    <Text style={computeTextStyle(textStyles, base, context)}>{text}</Text>
  );
  return {
    text: ({literal, context}) => run(literal, context),
    code: ({literal, context}) => run(literal, context, [baseStyle, textStyles.code]),
    emoji: ({emojiName, literal, context}) => (
      <EmojiWrapper
        emojiName={emojiName}
        literal={literal}
        textStyle={computeTextStyle(textStyles, baseStyle, context)}
        testID='markdown_emoji'
      />
    ),
    atMention: ({mentionName, context}) => run(`@${mentionName}`, context),
    channelLink: ({channelName, context}) => run(`~${channelName}`, context),
    hashtag: ({hashtag, context}) => run(`#${hashtag}`, context),
    hardBreak: () => '\n',
    softBreak: () => '\n',
    link: renderChildren,
    emph: renderChildren,
    strong: renderChildren,
    del: renderChildren,
    mention_highlight: renderChildren,
    highlight_without_notification: renderChildren,
    search_highlight: renderChildren,
  } satisfies Renderers;
}
