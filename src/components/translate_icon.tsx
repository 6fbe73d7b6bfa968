import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {PostTranslation} from '@/types/post';

export function TranslateIcon({translationState}: {translationState?: PostTranslation['state']}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const dimmed = dimmedColor(theme);

  switch (translationState) {
    case 'ready':
      return <VimbraIcon name='translate' size={14} color={dimmed} />;
    case 'unavailable':
      return <VimbraIcon name='translate' size={14} color={theme.dndIndicator} />;
    case 'processing':
      return (
        <View style={styles.line}>
          <Loading size={14} color={dimmed} />
          <FormattedText id='post_header.translation_processing' defaultMessage='Translating...' style={styles.text} />
        </View>
      );
    default:
      return null;
  }
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  line: {flexDirection: 'row', alignItems: 'center', gap: 4},
  text: {...typography('Body', 75), color: dimmedColor(theme)},
}));
