import {ScrollView, StyleSheet, Text, View} from 'react-native';

import {SCROLLING_BOTH_WAYS} from '@/platform/clipping';
import {useTheme} from '@/theme/provider';
import {textSize} from '@/theme/typography';
import {untilItSucceeds} from '@/utils/promises';

import {slowWork} from '../slow_work';
import {getCodeFont} from '../styles/styles';
import {getCodePalette} from './code_styles';
import type {CodeToken} from './tokenize';

type Props = {
  code: string;
  /** A key of our table of languages, or "". */
  language: string;
  selectable?: boolean;
  scrollEnabled?: boolean;
};

/** Some grammars take very long over a long line, so code that has one stays without colours. */
export const MAX_COLORED_LINE = 300;

const useTokens = slowWork(async (code: string, language: string): Promise<CodeToken[]> => {
  const isPlain = !language || code.split('\n').some((line) => line.length > MAX_COLORED_LINE);
  return isPlain ? [{text: code}] : (await untilItSucceeds(() => import('./tokenize'))).tokenizeCode(code, language);
});

/** Code with line numbers. It shows at once and gets its colours a moment later. Lines never wrap. */
export function Highlighter({code, language, selectable = false, scrollEnabled = false}: Props) {
  const theme = useTheme();
  const palette = getCodePalette(theme);
  const tokens = useTokens(code, language);
  const font = [styles.font, {color: palette.text}];
  const {background: backgroundColor} = palette;
  const parts = scrollEnabled ? SCROLLING_BOTH_WAYS : {};
  const lineNumbers = code.split('\n').map((_, index) => `${index + 1}.`);
  return (
    <View style={[styles.sheet, parts.wide, {backgroundColor}]}>
      {lineNumbers.length > 1 && (
        <Text
          aria-hidden
          selectable={false}
          style={[font, styles.lineNumbers, parts.margin, {color: palette.comment, backgroundColor}]}
        >
          {lineNumbers.join('\n')}
        </Text>
      )}
      <ScrollView horizontal nestedScrollEnabled scrollEnabled={scrollEnabled} style={parts.inner}>
        <Text selectable={selectable} selectionColor={theme.onlineIndicator} style={[font, styles.code]}>
          {tokens?.map(({text, kind}, index) =>
            kind ? (
              <Text key={index} style={{color: palette[kind]}}>
                {text}
              </Text>
            ) : (
              text
            ),
          ) ?? code}
        </Text>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  sheet: {flexGrow: 1, flexDirection: 'row'},
  font: {fontFamily: getCodeFont(), ...textSize(12, 18), paddingVertical: 6},
  lineNumbers: {paddingLeft: 8, textAlign: 'right'},
  code: {paddingHorizontal: 8, writingDirection: 'ltr'},
});
