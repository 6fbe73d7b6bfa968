import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

/** The header of a further view within a sheet, with a button back to the first one. */
export function SheetHeader({title, onBack, testID}: {title: string; onBack: () => void; testID: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.header}>
      <TouchFeedback
        onPress={onBack}
        hitSlop={16}
        accessibilityLabel={useIntl().formatMessage({id: 'generic.back', defaultMessage: 'Back'})}
        testID={testID}
      >
        <VimbraIcon name='arrow-left' size={24} style={styles.icon} />
      </TouchFeedback>
      <Text role='heading' numberOfLines={1} style={styles.title}>
        {title}
      </Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 12},
  icon: {color: dimmedColor(theme)},
  title: {...typography('Heading', 300), flexShrink: 1, color: theme.centerChannelColor},
}));
