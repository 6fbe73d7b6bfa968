import type {ReactNode} from 'react';
import {View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

/** On a wide screen a row's switch would else stand far from its label. */
export const SETTINGS_COLUMN = {width: '100%', maxWidth: 720, alignSelf: 'center', paddingHorizontal: 20} as const;

type Props = {
  children: ReactNode;
  /** Stays in sight below what scrolls. */
  footer?: ReactNode;
  testID: string;
};

export function SettingContainer({children, footer, testID}: Props) {
  const styles = getStyles(useTheme());
  return (
    <SafeAreaView edges={['left', 'right', 'bottom']} style={styles.page} testID={`${testID}.screen`}>
      <KeyboardAwareScrollView
        contentContainerStyle={styles.content}
        keyboardShouldPersistTaps='handled'
        testID={`${testID}.scroll_view`}
      >
        {children}
      </KeyboardAwareScrollView>
      {footer ? <View style={styles.footer}>{footer}</View> : null}
    </SafeAreaView>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  page: {flex: 1, backgroundColor: theme.centerChannelBg},
  content: {...SETTINGS_COLUMN, flexGrow: 1, paddingTop: 8},
  footer: {...SETTINGS_COLUMN, paddingVertical: 16},
}));
