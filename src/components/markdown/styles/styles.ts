import {StyleSheet, type StyleProp, type TextStyle} from 'react-native';

import {changeOpacity, dimmedColor} from '@/theme/colors';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography, withStandIn} from '@/theme/typography';

export function getCodeFont(): string {
  return 'monospace';
}

/** Combines the base style with the styles of the enclosing nodes. The innermost node wins. */
export function computeTextStyle(
  textStyles: Partial<Record<string, TextStyle>>,
  baseStyle: StyleProp<TextStyle>,
  context: readonly string[],
): StyleProp<TextStyle> {
  const layers = context.flatMap((name) => textStyles[name] ?? []);
  return layers.length > 0 ? [baseStyle, ...layers] : baseStyle;
}

export function isHeading(contextName: string): boolean {
  return contextName.startsWith('heading');
}

export function withoutHeadings(context: readonly string[]): string[] {
  return context.filter((name) => !isHeading(name));
}

/** An entry with the name of a node type applies to all text inside such a node. */
export const getMarkdownTextStyles = makeStyleSheetFromTheme((theme) => {
  const highlight = {backgroundColor: theme.mentionHighlightBg, color: theme.mentionHighlightLink};
  return {
    emph: {fontFamily: withStandIn('OpenSans-Italic')},
    strong: {fontFamily: withStandIn('OpenSans-SemiBold'), fontWeight: '600'},
    del: {textDecorationLine: 'line-through'},
    link: {color: theme.linkColor},
    heading1: typography('Heading', 700),
    heading2: typography('Heading', 600),
    heading3: typography('Heading', 500),
    heading4: typography('Heading', 400),
    heading5: typography('Heading', 300),
    heading6: typography('Heading', 200),
    headingText: {paddingTop: 12, paddingBottom: 6},
    code: {
      alignSelf: 'center',
      backgroundColor: changeOpacity(theme.centerChannelColor, 0.07),
      fontFamily: getCodeFont(),
    },
    error: {color: theme.errorTextColor, fontFamily: withStandIn('OpenSans')},
    table_header_row: {fontFamily: withStandIn('OpenSans-Bold')},
    mention_highlight: {color: theme.mentionHighlightLink},
    highlight_without_notification: highlight,
    search_highlight: highlight,
  };
});

export const getMarkdownBlockStyles = makeStyleSheetFromTheme((theme) => ({
  adjacentParagraph: {marginTop: 8},
  horizontalRule: {backgroundColor: theme.centerChannelColor, height: StyleSheet.hairlineWidth, marginVertical: 10},
  quoteBlockIcon: {color: dimmedColor(theme)},
}));
