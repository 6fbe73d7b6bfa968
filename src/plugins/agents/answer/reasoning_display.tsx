import {useState} from 'react';
import {Text, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {TOUCH_TARGET_SIZE} from '@/constants/agents';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {FadingIn, Spinner, TurningChevron} from './motion';

/** What the agent thought before it wrote, folded away until somebody asks for it. */
export function ReasoningDisplay({summary, isLoading}: {summary: string; isLoading: boolean}) {
  const styles = getStyles(useTheme());
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View>
      <PressArea
        onPress={() => setIsOpen(!isOpen)}
        aria-expanded={isOpen}
        style={usePressableOpacityStyle(styles.header)}
        testID='agents.reasoning.toggle'
      >
        <TurningChevron isOpen={isOpen} />
        {isLoading && <Spinner size={14} duration={1000} />}
        <FormattedText id='agents.reasoning.thinking' defaultMessage='Thinking' style={styles.label} />
      </PressArea>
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

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 8, minHeight: TOUCH_TARGET_SIZE},
  label: {...typography('Body', 100), color: changeOpacity(theme.centerChannelColor, 0.75)},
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
