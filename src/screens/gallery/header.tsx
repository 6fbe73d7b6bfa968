import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {typography} from '@/theme/typography';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';

import {Action} from './action';

const messages = defineMessages({
  close: {id: 'channel_info.close', defaultMessage: 'Close'},
  next: {id: 'gallery.next', defaultMessage: 'Next'},
  previous: {id: 'gallery.previous', defaultMessage: 'Previous'},
});

type Props = {index: number; total: number; onTurn: (step: number) => void; onClose: () => void};

export function Header({index, total, onTurn, onClose}: Props) {
  const {top, left, right} = useSafeAreaInsets();
  const room = {height: useDefaultHeaderHeight(), paddingTop: top, paddingLeft: left + 8, paddingRight: right + 8};
  return (
    <View style={[styles.bar, room]}>
      <View style={styles.side}>
        <Action iconName='close' label={messages.close} onPress={onClose} testID='gallery.header.close.button' />
      </View>
      <Text accessibilityLiveRegion='polite' style={styles.title}>
        {useIntl().formatMessage(
          {id: 'mobile.gallery.title', defaultMessage: '{index} of {total}'},
          {index: index + 1, total},
        )}
      </Text>
      <View style={[styles.side, styles.arrows]}>
        {total > 1 && (
          <>
            <Action
              iconName='chevron-left'
              label={messages.previous}
              disabled={index === 0}
              onPress={() => onTurn(-1)}
            />
            <Action
              iconName='chevron-right'
              label={messages.next}
              disabled={index === total - 1}
              onPress={() => onTurn(1)}
            />
          </>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.4)',
    backgroundColor: '#000',
  },
  side: {flex: 1, flexDirection: 'row'},
  arrows: {justifyContent: 'flex-end', gap: 8},
  title: {...typography('Heading', 300), color: '#FFF'},
});
