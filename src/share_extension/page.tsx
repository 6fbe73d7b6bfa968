/*
 * Lays out the pages of the share form as a header above a body. SharePage and PickerPage each
 * build the button at the left and pass it with the title and content to Page, which holds the
 * layout for both. The first page leaves the share by itself, while a picker only reports to its
 * owner through onBack.
 */
import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {NavigationButton} from '@/components/header/navigation_button';
import {DEFAULT_HEADER_HEIGHT} from '@/constants/view';
import {appInfo} from '@/platform/runtime';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {useBackKey} from '@/utils/hooks/use_back_key';

import {leaveShare} from './open_share';

type SharePageProps = {
  /** The button that posts. If not given, nothing can be posted from here. */
  button?: ReactNode;
  children?: ReactNode;
};

/** The first page. Closing it posts nothing. */
export function SharePage({button, children}: SharePageProps) {
  const intl = useIntl();
  const title = intl.formatMessage(
    {id: 'share_extension.share_screen.title', defaultMessage: 'Share to {applicationName}'},
    {applicationName: appInfo.displayName},
  );
  // Nothing is being sent here, so leaveShare waits for the double press alone. The press handler
  // cannot await it, hence startDetached.
  const close = (
    <NavigationButton
      iconName='close'
      iconSize={24}
      onPress={() => startDetached(leaveShare(), 'Leaving the share')}
      accessibilityLabel={intl.formatMessage({id: 'channel_info.close', defaultMessage: 'Close'})}
      testID='share_extension.close.button'
    />
  );
  return <Page {...{title, left: close, right: button, children}} />;
}

type PickerPageProps = {title: string; onBack: () => void; children: ReactNode};

/** Lies over the first page until something is chosen. */
export function PickerPage({title, onBack, children}: PickerPageProps) {
  const intl = useIntl();
  // The back key of the device takes the same way as the arrow, so the owner has to handle just
  // one callback.
  useBackKey(() => onBack());
  const back = (
    <NavigationButton
      iconName='arrow-left'
      iconSize={24}
      onPress={onBack}
      accessibilityLabel={intl.formatMessage({id: 'generic.back', defaultMessage: 'Back'})}
      testID='share_extension.back.button'
    />
  );
  return <Page {...{title, left: back, children}} />;
}

/**
 * The two safe areas divide the insets: the header takes the top, the body the bottom, and both
 * take the sides. The header's colour thus reaches behind the status bar, and no inset is added
 * twice.
 */
function Page({
  title,
  left,
  right,
  children,
}: {
  title: string;
  left: ReactNode;
  right?: ReactNode;
  children: ReactNode;
}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.page}>
      <SafeAreaView edges={['top', 'left', 'right']} style={styles.top}>
        <View style={styles.header}>
          {left}
          <Text role='heading' numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          {right}
        </View>
      </SafeAreaView>
      <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.body}>
        {children}
      </SafeAreaView>
    </View>
  );
}

/**
 * The title's flex takes all the room that the buttons leave, which keeps the right button at the
 * edge and makes a long title end in dots.
 */
const getStyles = makeStyleSheetFromTheme((theme) => ({
  page: {flex: 1, backgroundColor: theme.centerChannelBg},
  top: {backgroundColor: theme.sidebarHeaderBg},
  header: {height: DEFAULT_HEADER_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 9, paddingHorizontal: 9},
  title: {...typography('Heading', 300, 'SemiBold'), flex: 1, color: theme.sidebarHeaderTextColor},
  body: {flex: 1},
}));
