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
  const label = value.trim().replace(/\s+/g, ' ');
  const document = cutWhenTooCostly(parseMarkdown(label));
  // "1. Yes" and "+ Add" are no lists here.
  const isText = document.children[0]?.type === 'paragraph';
  return (
    <View style={styles.row}>
      {isText ? renderMarkdown(document, renderers, maxNodes) : <Text style={baseStyle}>{label}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', flexShrink: 1},
  paragraph: {flexShrink: 1, minWidth: 0},
});
