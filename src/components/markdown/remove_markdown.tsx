import {useState} from 'react';
import {StyleSheet, Text, View, type LayoutChangeEvent, type StyleProp, type TextStyle} from 'react-native';

import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

import {ChannelMention} from './inline/channel_mention';
import {inOwnDirection} from './inline/own_direction';
import {useMention} from './inline/use_mention';
import {parseMarkdown} from './parser/parse';
import {isParent, textNode, type MdNode} from './parser/tree';
import {renderMarkdown, type Renderers} from './renderer/render';
import {textRenderers} from './renderer/text_renderers';
import {computeTextStyle, getMarkdownTextStyles, withoutHeadings} from './styles/styles';
import {cutWhenTooCostly} from './transforms/cost';

type Props = {
  value: string;
  baseStyle?: StyleProp<TextStyle>;
  enableEmoji?: boolean;
  enableChannelLink?: boolean;
  enableHardBreak?: boolean;
  enableSoftBreak?: boolean;
  enableCodeSpan?: boolean;
  /** Draws the headings and the first paragraph as a block, instead of as text for inside another `Text`. */
  separateHeading?: boolean;
  /** Only used with `separateHeading`. */
  numberOfLines?: number;
};

/** The words of a markdown text without its marks and blocks, for places that have room for a line or two. */
export function RemoveMarkdown(props: Props) {
  const document = cutWhenTooCostly(parseMarkdown(props.value));
  const runs = useRunRenderers(props);
  const blocks = useBlockRenderers(props);
  if (props.separateHeading) {
    if (document.children[0]?.type !== 'paragraph' && !document.children.some(({type}) => type === 'heading')) {
      // A message that begins with a list, a quote or code would leave nothing to show.
      document.children = [{type: 'paragraph', children: contentOf(document)}];
    }
    return <View>{renderMarkdown(document, {...runs, ...blocks})}</View>;
  }
  return renderMarkdown(document, runs);
}

/** What stands in the blocks of a text, one after the other. */
function contentOf(node: MdNode): MdNode[] {
  if (!isParent(node)) {
    return 'literal' in node ? [textNode(node.literal.replace(/\s+/g, ' '))] : [];
  }
  return /^(paragraph|heading|table_cell)$/.test(node.type)
    ? [...node.children, textNode(' ')]
    : node.children.flatMap(contentOf);
}

function useRunRenderers({baseStyle, ...flags}: Props): Renderers {
  const theme = useTheme();
  const styled = textRenderers(theme, baseStyle);
  const run = (text: string) => <Text style={baseStyle}>{text}</Text>;
  const space = () => run(' ');
  const styleIn = (context: string[]) =>
    computeTextStyle(getMarkdownTextStyles(theme), baseStyle, withoutHeadings(context));
  return {
    ...styled,
    text: ({literal}) => run(literal),
    hashtag: ({hashtag}) => run(`#${hashtag}`),
    code: (node) => (flags.enableCodeSpan ? styled.code({...node, context: []}) : run(node.literal)),
    emoji: (node) => (flags.enableEmoji ? styled.emoji({...node, context: []}) : run(node.literal)),
    atMention: ({mentionName, context}) => <PlainMention mentionName={mentionName} textStyle={styleIn(context)} />,
    channelLink: ({channelName, context}) =>
      flags.enableChannelLink ? (
        <ChannelMention channelName={channelName} textStyle={styleIn(context)} />
      ) : (
        run(`~${channelName}`)
      ),
    hardBreak: flags.enableHardBreak ? styled.hardBreak : space,
    softBreak: flags.enableSoftBreak ? styled.softBreak : space,
    paragraph: ({children, last}) => (last ? children : [...children, ' ']),
    heading: ({children}) => (
      <Text>
        {children}
        {'\n'}
      </Text>
    ),
  };
}

/** The paragraph gets the lines that the heading leaves free. */
function useBlockRenderers({baseStyle, numberOfLines}: Props): Renderers {
  const [headingLines, setHeadingLines] = useState(0);
  const lineHeight = StyleSheet.flatten(baseStyle)?.lineHeight ?? typography().lineHeight;
  const countLines = ({nativeEvent: {layout}}: LayoutChangeEvent) =>
    setHeadingLines(Math.round(layout.height / lineHeight));
  const linesLeft = numberOfLines ? Math.max(0, numberOfLines - headingLines) : undefined;
  return {
    heading: ({children}) => (
      <Text style={baseStyle} numberOfLines={numberOfLines} onLayout={countLines}>
        {children}
      </Text>
    ),
    paragraph: ({children, first}) =>
      first &&
      linesLeft !== 0 && (
        <Text style={baseStyle} numberOfLines={linesLeft}>
          {children}
        </Text>
      ),
    // A message may consist of nothing but one of these.
    image: ({alt}) => alt,
    latexInline: ({latexCode}) => latexCode,
    htmlInline: ({literal}) => literal,
  };
}

function PlainMention({mentionName, textStyle}: {mentionName: string; textStyle: StyleProp<TextStyle>}) {
  return <Text {...inOwnDirection(`@${useMention(mentionName).name}`)} style={textStyle} />;
}
