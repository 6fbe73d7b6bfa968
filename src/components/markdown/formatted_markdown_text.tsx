import {useIntl, type PrimitiveType} from 'react-intl';
import {StyleSheet, Text, type StyleProp, type TextStyle} from 'react-native';

import type {ScreenName} from '@/constants/screens';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';
import {logWarning} from '@/utils/log';

import {AtMention} from './inline/at_mention';
import {MarkdownLink} from './inline/link';
import {parseMarkdown} from './parser/parse';
import {renderChildren, renderMarkdown, type NodeProps, type Renderers} from './renderer/render';
import {textRenderers} from './renderer/text_renderers';
import {computeTextStyle, getMarkdownBlockStyles, getMarkdownTextStyles} from './styles/styles';

type Props = {
  id: string;
  defaultMessage: string;
  /** The values may contain markdown themselves, for example a mention. */
  values?: Record<string, PrimitiveType>;
  style?: StyleProp<TextStyle>;
  /** The style of mentions, if it differs from `style`. */
  baseTextStyle?: StyleProp<TextStyle>;
  channelId?: string;
  location?: ScreenName;
};

/** One of the app's own texts, with its emphasis, links and mentions. */
export function FormattedMarkdownText({id, defaultMessage, values, channelId, location, ...props}: Props) {
  const theme = useTheme();
  const message = useIntl().formatMessage({id, defaultMessage}, values, {ignoreTag: true});
  const {style = getStyles(theme).message, baseTextStyle = style} = props;
  const plain = textRenderers(theme, style);
  const textAlign = StyleSheet.flatten(props.style)?.textAlign;

  function html(node: NodeProps<'htmlInline'>) {
    logWarning(`HTML used in FormattedMarkdownText component with id ${id}`);
    return plain.text(node);
  }

  const paragraph = ({children, first}: NodeProps<'paragraph'>) => (
    <Text style={[{textAlign}, !first && getMarkdownBlockStyles(theme).adjacentParagraph]}>{children}</Text>
  );

  const renderers: Renderers = {
    ...plain,
    paragraph,
    heading: paragraph,
    blockQuote: renderChildren,
    list: renderChildren,
    item: renderChildren,
    htmlInline: html,
    htmlBlock: html,
    link: ({href, children}) => <MarkdownLink href={href.replace(/^!/, '')}>{children}</MarkdownLink>,
    atMention: ({mentionName, context}) => (
      <AtMention
        mentionName={mentionName}
        channelId={channelId}
        location={location}
        textStyle={computeTextStyle(getMarkdownTextStyles(theme), baseTextStyle, context)}
      />
    ),
  };
  return renderMarkdown(parseMarkdown(message), renderers);
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  message: {...typography('Body', 200), ...textSize(16, 20), color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
