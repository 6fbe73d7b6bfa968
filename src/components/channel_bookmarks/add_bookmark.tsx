import {defineMessages, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {aroundText} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeCanUploadFiles} from '@/database/queries/features';
import {observeCurrentUserId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {afterSheet} from '@/managers/navigation/sheet';
import {showAlert} from '@/platform/alerts';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {channelId: string; bookmarksCount: number};

const MAX_BOOKMARKS = 50;

const messages = defineMessages({
  add: {id: 'channel_info.add_bookmark', defaultMessage: 'Add a bookmark'},
  file: {id: 'channel_info.add_bookmark.file', defaultMessage: 'Attach a file'},
  full: {
    id: 'channel_info.add_bookmark.max_reached',
    defaultMessage: 'This channel has reached the maximum number of bookmarks.',
  },
  link: {id: 'channel_info.add_bookmark.link', defaultMessage: 'Add a link'},
});

/** A button with a plus. It has a label only while the channel has no bookmarks. */
export function AddBookmark({channelId, bookmarksCount}: Props) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const canUploadFiles = useObserved(() => observeCanUploadFiles(database), [database]);
  const ownerId = useObserved(() => observeCurrentUserId(database), [database]) ?? '';
  const title = formatMessage(messages.add);
  const isAlone = bookmarksCount === 0;

  const edit = (type: 'link' | 'file') =>
    afterSheet(() => navigateToScreen(Screens.CHANNEL_BOOKMARK, {channelId, type, ownerId}));
  const add = () => {
    if (bookmarksCount >= MAX_BOOKMARKS) {
      return showAlert(title, formatMessage(messages.full));
    }
    if (!canUploadFiles) {
      return edit('link');
    }
    return openMenuSheet({
      title,
      rows: [
        {text: formatMessage(messages.link), leftIcon: 'link-variant', onPress: () => edit('link')},
        {text: formatMessage(messages.file), leftIcon: 'paperclip', onPress: () => edit('file')},
      ],
      testID: 'channel_bookmark.add',
    });
  };

  return (
    <PressArea
      onPress={() => add()}
      hitSlop={10}
      accessibilityLabel={title}
      style={usePressableOpacityStyle([styles.button, isAlone && styles.pill])}
      testID='channel_bookmark.add.button'
    >
      <VimbraIcon name='plus' size={isAlone ? 16 : 20} style={styles.muted} />
      {isAlone && <Text style={[styles.text, styles.muted]}>{title}</Text>}
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  button: {
    minWidth: 32,
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderRadius: 16,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  pill: {flexShrink: 1, height: 'auto', minHeight: aroundText(32), paddingHorizontal: 12},
  muted: {color: changeOpacity(theme.centerChannelColor, 0.8)},
  text: {...typography('Body', 100, 'SemiBold'), flexShrink: 1},
}));
