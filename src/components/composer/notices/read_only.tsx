import {defineMessage, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {announce} from '@/platform/announcer';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useDidMount} from '@/utils/hooks/use_did_mount';

const READ_ONLY = defineMessage({id: 'mobile.create_post.read_only', defaultMessage: 'This channel is read-only.'});

export function ReadOnlyChannel({testID}: {testID: string}) {
  const styles = getStyles(useTheme());
  const text = useIntl().formatMessage(READ_ONLY);
  // Whoever opens a channel with a screen reader expects a field here.
  useDidMount(() => {
    announce(text);
  });
  return (
    <View style={styles.ground} testID={testID}>
      <View style={styles.row}>
        <VimbraIcon name='glasses' size={20} color={styles.text.color} />
        <Text style={styles.text}>{text}</Text>
      </View>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // Messages may pass behind the notice.
  ground: {backgroundColor: theme.centerChannelBg},
  row: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderTopWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.04),
  },
  text: {...typography('Body', 200), flexShrink: 1, color: dimmedColor(theme)},
}));
