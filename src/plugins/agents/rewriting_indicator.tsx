import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {StatusIndicator} from '@/components/composer/input/status_indicator';
import {useKeyboardState} from '@/components/composer/keyboard/state';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {MentionPick} from '@/types/draft';
import {type MarkedText, rewriteMarkedText} from '@/utils/marked_text';

import {Spinner} from './answer/motion';
import {type Rewritable, stopRewriting, useRewritableField, useRewriting} from './rewriting';

type Props = {
  rewritable: Rewritable;
  text: {
    value: string;
    picks: readonly MentionPick[];
    replaceText: (text: MarkedText) => void;
  };
};

/** Says above a field that an agent is rewriting its text, with a button to stop that and, afterwards, to undo it. */
export function RewritingIndicator({rewritable, text}: Props) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const {isRunning, result} = useRewriting(rewritable);
  const {value, picks, replaceText} = text;
  const isShown = isRunning || result?.after === value;

  useRewritableField(rewritable, (after) => {
    const before = {text: value, picks};
    replaceText(rewriteMarkedText(before, after));
    return before;
  });

  return (
    <StatusIndicator visible={isShown} isAtEnd>
      {isRunning && (
        <View style={styles.row} testID='agents.rewriting'>
          <Spinner size={10} duration={750} />
          <FormattedText id='ai_rewrite.rewriting' defaultMessage='Rewriting...' style={styles.text} />
          <LineButton
            label={formatMessage({id: 'ai_rewrite.stop', defaultMessage: 'Stop'})}
            onPress={() => stopRewriting(rewritable)}
          />
        </View>
      )}
      {isShown && !isRunning && result && (
        <View style={styles.row} testID='agents.rewritten'>
          <FormattedText id='ai_rewrite.done' defaultMessage='Written by AI' style={styles.text} />
          <LineButton
            label={formatMessage({id: 'snack.bar.undo', defaultMessage: 'Undo'})}
            onPress={() => replaceText(result.before)}
          />
        </View>
      )}
    </StatusIndicator>
  );
}

/** The button disappears when it is pressed, so it hands the focus to the text field. */
function LineButton({label, onPress}: {label: string; onPress: () => void}) {
  const styles = getStyles(useTheme());
  const {inputRef} = useKeyboardState();
  return (
    <TouchFeedback
      hitSlop={12}
      onPress={() => {
        onPress();
        inputRef.current?.focus();
      }}
    >
      <Text style={styles.button}>{label}</Text>
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 13},
  text: {...typography('Body', 75), color: dimmedColor(theme)},
  button: {...typography('Body', 75, 'SemiBold'), color: theme.linkColor},
}));
