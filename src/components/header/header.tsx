import type {ReactNode} from 'react';
import {View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {NavigationButton} from '@/components/navigation_button';
import {NavigationHeaderTitle} from '@/components/navigation_header/title';
import type {Theme} from '@/constants/themes';
import {DEFAULT_HEADER_HEIGHT} from '@/constants/view';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

type Props = {
  title: string;
  subtitle?: string;
  hasSearch?: boolean;
  heightOffset?: number;
  isLargeTitle?: boolean;
  showBackButton?: boolean;
  onBackPress: () => void;
  rightComponent?: ReactNode;
};

// Not built yet.
export function Header({title, subtitle, showBackButton, onBackPress, rightComponent}: Props) {
  const styles = getStyles(useTheme());
  const {top} = useSafeAreaInsets();
  return (
    <View style={[styles.header, {height: DEFAULT_HEADER_HEIGHT + top, paddingTop: top}]}>
      {showBackButton && <NavigationButton iconName='arrow-left' iconSize={24} onPress={onBackPress} />}
      <NavigationHeaderTitle title={title} subtitle={subtitle} />
      {rightComponent}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingHorizontal: 16,
    backgroundColor: theme.sidebarBg,
  },
}));
