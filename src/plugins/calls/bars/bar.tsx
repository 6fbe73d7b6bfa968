import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useDropSecondPress} from '@/platform/focus';

type Props = {
  height: number;
  backgroundColor: string;
  /** The colour of the button that closes the bar. */
  color: string;
  icon: ReactNode;
  /** The text beside the icon. A press on either calls `onPress`. */
  children: ReactNode;
  onPress: () => void;
  /** Stands between the text and the closing button. */
  beside?: ReactNode;
  /** If not given, the bar cannot be closed. */
  onDismiss?: () => void;
  testID: string;
};

/** One line about a call that lies over the screen. */
export function Bar({height, backgroundColor, color, icon, children, onPress, beside, onDismiss, testID}: Props) {
  const {formatMessage} = useIntl();
  useDropSecondPress();
  const mainStyle = usePressableOpacityStyle(styles.main);
  const closeStyle = usePressableOpacityStyle(styles.close);
  return (
    <View style={[styles.bar, {height, backgroundColor}]} testID={testID}>
      <PressArea onPress={onPress} style={mainStyle} testID={`${testID}.open`}>
        <View style={styles.icon}>{icon}</View>
        {children}
      </PressArea>
      {beside}
      {onDismiss && (
        <PressArea
          onPress={onDismiss}
          style={closeStyle}
          accessibilityLabel={formatMessage({id: 'mobile.calls_dismiss', defaultMessage: 'Dismiss'})}
          testID={`${testID}.dismiss`}
        >
          <VimbraIcon name='close' size={18} color={color} />
        </PressArea>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'stretch',
    marginHorizontal: 8,
    paddingHorizontal: 4,
    borderRadius: 8,
    // The light line sets a dark bar off from a dark page.
    boxShadow: '0 4px 8px rgba(0,0,0,0.16), inset 0 0 0 1px rgba(255,255,255,0.12)',
  },
  main: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: 4, borderRadius: 8},
  icon: {minWidth: 32, alignItems: 'center'},
  close: {width: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 8},
});
