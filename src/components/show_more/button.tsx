import {LinearGradient} from 'expo-linear-gradient';
import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {LinedLabel} from '@/components/labels/lined_label';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

type Props = {onPress: () => void; highlight?: boolean; showMore?: boolean};

const FADE_HEIGHT = 50;

const messages = defineMessages({
  more: {id: 'post_info.message.show_more', defaultMessage: 'Show more'},
  less: {id: 'post_info.message.show_less', defaultMessage: 'Show less'},
});

/** Stands below content that is cut off, and lets its last lines fade. */
export function ShowMoreButton({onPress, highlight, showMore = true}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const fade = (plain: number, highlighted: number) =>
    highlight ? changeOpacity(theme.mentionHighlightBg, highlighted) : changeOpacity(theme.centerChannelBg, plain);

  return (
    <View>
      {showMore && (
        <LinearGradient
          colors={[fade(0, 0), fade(0.75, 0.15), fade(1, 0.5)]}
          locations={[0, 0.7, 1]}
          style={styles.fade}
        />
      )}
      <LinedLabel color={changeOpacity(theme.centerChannelColor, 0.2)}>
        <TouchFeedback
          onPress={onPress}
          style={styles.button}
          accessibilityLabel={intl.formatMessage(showMore ? messages.more : messages.less)}
          testID='show_more.button'
        >
          <VimbraIcon name={showMore ? 'chevron-down' : 'chevron-up'} size={28} color={theme.linkColor} />
        </TouchFeedback>
      </LinedLabel>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  fade: {position: 'absolute', top: -FADE_HEIGHT, left: 0, right: 0, height: FADE_HEIGHT, pointerEvents: 'none'},
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    borderWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
    backgroundColor: theme.centerChannelBg,
  },
}));
