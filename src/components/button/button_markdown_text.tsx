import {StyleSheet, Text, View, type StyleProp, type TextStyle} from 'react-native';

import {useTheme} from '@/theme/provider';

import {parseMarkdown} from '../markdown/parser/parse';
import {renderMarkdown, type Renderers} from '../markdown/renderer/render';
import {textRenderers} from '../markdown/renderer/text_renderers';
import {useMarkdownSettings} from '../markdown/settings';
import {cutWhenTooCostly} from '../markdown/transforms/cost';

type Props = {value: string; baseStyle: StyleProp<TextStyle>};

/** A button's label with emphasis, code and emoji. Nothing in it can be pressed, and blocks are left out. */
export function ButtonMarkdownText({value, baseStyle}: Props) {
  const {maxNodes} = useMarkdownSettings();
  const renderers: Renderers = {
    ...textRenderers(useTheme(), baseStyle),
    hardBreak: () => ' ',
    softBreak: () => ' ',
    paragraph: ({children}) => <Text style={styles.paragraph}>{children}</Text>,
  };
  const document = cutWhenTooCostly(parseMarkdown(value));
  // Of "1. Yes" and "+ Add", which are lists, nothing would be left.
  const hasWords = document.children.some(({type}) => type === 'paragraph');
  return (
    <View style={styles.row}>
      {hasWords ? renderMarkdown(document, renderers, maxNodes) : <Text style={baseStyle}>{value}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', flexShrink: 1},
  paragraph: {flexShrink: 1, minWidth: 0},
});
