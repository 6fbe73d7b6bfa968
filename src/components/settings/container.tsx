import type {ReactNode} from 'react';
import {View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {PAGE_COLUMN} from '@/constants/view';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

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
  content: {...PAGE_COLUMN, flexGrow: 1, paddingTop: 8},
  footer: {...PAGE_COLUMN, paddingVertical: 16},
}));
