import {memo} from 'react';
import {Text, View} from 'react-native';

import {EmojiWrapper} from '@/components/emoji';
import {EditedIndicator} from '@/components/markdown/edited_indicator';
import {parseMarkdown} from '@/components/markdown/parser/parse';
import {type Renderers, renderMarkdown} from '@/components/markdown/renderer/render';
import {appendEditedIndicator} from '@/components/markdown/transforms/structure';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

/** A message of nothing but a few emoji, drawn large. */
export const JumboEmoji = memo(function JumboEmoji({value, isEdited}: {value: string; isEdited: boolean}) {
  const styles = getStyles(useTheme());
  const document = parseMarkdown(value.trimEnd());
  if (isEdited) {
    appendEditedIndicator(document);
  }

  const renderers: Renderers = {
    paragraph: ({children}) => <Text style={styles.emoji}>{children}</Text>,
    emoji: ({emojiName, literal}) => <EmojiWrapper emojiName={emojiName} literal={literal} textStyle={styles.emoji} />,
    text: ({literal}) => literal,
    softBreak: () => '\n',
    hardBreak: () => '\n',
    editedIndicator: () => <EditedIndicator baseTextStyle={styles.text} iconSize={14} />,
  };
  return <View testID='jumbo_emoji'>{renderMarkdown(document, renderers)}</View>;
});

const getStyles = makeStyleSheetFromTheme((theme) => ({
  emoji: {fontSize: 50, lineHeight: 60, color: theme.centerChannelColor},
  text: {...typography(), color: theme.centerChannelColor},
}));
