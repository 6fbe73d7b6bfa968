import {FormattedMessage} from 'react-intl';
import {Text, View} from 'react-native';

import {Screens, SCREENS_AS_BOTTOM_SHEET} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {navigateBack} from '@/managers/navigation/navigate';
import {screenOf} from '@/managers/navigation/store';
import {useOwnRoute} from '@/platform/router';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {toTitleCase} from '@/utils/text';

import {BottomSheet} from './bottom_sheet/bottom_sheet';
import {useNavigationHeader} from './navigation_header/hooks';
import {getHeaderOptions, getModalHeaderOptions} from './navigation_header/options';

/** Stands in a route whose screen does not exist yet, with a way back. */
export function NotBuiltYet() {
  const name = screenOf(useOwnRoute().name);
  const title = toTitleCase(name.replace(/[()_]/g, ' ').trim());
  const sheet = Object.values(Screens).find((screen) => screen === name && SCREENS_AS_BOTTOM_SHEET.has(screen));
  if (sheet) {
    return <BottomSheet screen={sheet} renderContent={() => <NotBuiltNotice title={title} />} />;
  }
  return <Page title={title} isModalRoot={name.startsWith('(')} />;
}

function Page({title, isModalRoot}: {title: string; isModalRoot: boolean}) {
  const theme = useTheme();
  const options = isModalRoot ? getModalHeaderOptions(theme, navigateBack, 'close.button') : getHeaderOptions(theme);
  useNavigationHeader({showWhenPushed: true, headerOptions: {...options, headerTitle: title}});
  return <NotBuiltNotice title={title} />;
}

export function NotBuiltNotice({title}: {title: string}) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.notice} testID='not_built_yet'>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.text}>
        <FormattedMessage id='not_built_yet.description' defaultMessage='This screen is not available yet.' />
      </Text>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme: Theme) => ({
  notice: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    padding: 32,
    backgroundColor: theme.centerChannelBg,
  },
  title: {...typography('Heading', 400), textAlign: 'center', color: theme.centerChannelColor},
  text: {...typography('Body', 200), textAlign: 'center', color: changeOpacity(theme.centerChannelColor, 0.72)},
}));
