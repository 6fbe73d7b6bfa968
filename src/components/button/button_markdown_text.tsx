import {StyleSheet, Text, View, type StyleProp, type TextStyle} from 'react-native';

import {useTheme} from '@/theme/provider';

import {parseMarkdown} from '../markdown/parser/parse';
import {renderMarkdown, type Renderers} from '../markdown/renderer/render';
import {textRenderers} from '../markdown/renderer/text_renderers';
import {useMarkdownSettings} from '../markdown/settings';
import {cutWhenTooCostly} from '../markdown/transforms/cost';

type Props = {value: string; baseStyle: StyleProp<TextStyle>};

/** A button's label in one line, with emphasis, code and emoji. Nothing in it can be pressed. */
export function ButtonMarkdownText({value, baseStyle}: Props) {
  const {maxNodes} = useMarkdownSettings();
  const styled = textRenderers(useTheme(), baseStyle);
  const renderers: Renderers = {
    ...styled,
    htmlInline: styled.text,
    image: (node) => styled.text({...node, literal: node.alt}),
    latexInline: (node) => styled.text({...node, literal: `$${node.latexCode}$`}),
    paragraph: ({children}) => <Text style={styles.paragraph}>{children}</Text>,
  };
  return <View style={styles.row}>{renderMarkdown(cutWhenTooCostly(parseLabel(value)), renderers, maxNodes)}</View>;
}

/**
 * Parses a button's label as one line of text. "1. Yes" and "+ Add" are no lists there: a backslash before the sign
 * that would make a list prevents that.
 */
function parseLabel(value: string) {
  const label = value.trim().replace(/\s+/g, ' ');
  const document = parseMarkdown(label);
  const isText = document.children[0]?.type === 'paragraph';
  return isText ? document : parseMarkdown(label.replace(/^\d*(?=.)/, '$&\\'));
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', flexShrink: 1},
  paragraph: {flexShrink: 1, minWidth: 0, textAlign: 'center'},
});
