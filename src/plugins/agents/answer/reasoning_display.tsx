/*
 * Shows a foldable "Thinking" line with the agent's reasoning beneath it. Whether it is open is
 * local state that starts as closed and changes only by a press, so arriving text neither opens
 * nor closes it.
 */
import {useState} from 'react';
import {Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {FoldingHeader} from './folding_header';
import {FadingIn, Spinner, TurningChevron} from './motion';

/** What the agent thought before it wrote, folded away until somebody asks for it. */
export function ReasoningDisplay({summary, isLoading}: {summary: string; isLoading: boolean}) {
  // The header can be opened while `summary` is still empty; the box then appears with the first
  // text. Text that follows grows inside the mounted box and does not fade in again. Closing
  // unmounts the box, so each opening plays the fade anew.
  const styles = getStyles(useTheme());
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View>
      <FoldingHeader isOpen={isOpen} onToggle={() => setIsOpen(!isOpen)} isShort testID='agents.reasoning.toggle'>
        <TurningChevron isOpen={isOpen} />
        {isLoading && <Spinner size={14} duration={1000} />}
        <FormattedText id='agents.reasoning.thinking' defaultMessage='Thinking' style={styles.label} />
      </FoldingHeader>
      {isOpen && summary !== '' && (
        <FadingIn duration={250}>
          <View style={styles.box}>
            <Text style={styles.summary} testID='agents.reasoning.summary'>
              {summary}
            </Text>
          </View>
        </FadingIn>
      )}
    </View>
  );
}

/**
 * The border uses the text colour at 12% opacity, which lets it follow the theme.
 */
const getStyles = makeStyleSheetFromTheme((theme) => ({
  label: {...typography('Body', 100), color: dimmedColor(theme)},
  box: {
    maxHeight: 600,
    overflow: 'hidden',
    padding: 12,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.12),
  },
  summary: {...typography('Body', 100), color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
