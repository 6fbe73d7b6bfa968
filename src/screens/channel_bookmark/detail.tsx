import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {addRecentReaction} from '@/actions/local/reaction';
import {BookmarkIcon} from '@/components/channel_bookmarks/icon';
import {FloatingTextInput} from '@/components/floating_text_input';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useServerUrl} from '@/database/server_context';
import {openEmojiPicker} from '@/managers/navigation/openers';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import type {FileInfo} from '@/types/file';

import type {BookmarkDraft} from './draft';
import {Section} from './section';

const messages = defineMessages({
  title: {id: 'channel_bookmark.add.detail_title', defaultMessage: 'Title'},
  emoji: {id: 'channel_bookmark.add.emoji', defaultMessage: 'Choose an emoji'},
});

type Props = {
  draft: BookmarkDraft;
  file?: FileInfo;
  disabled: boolean;
  onChange: (fields: Partial<BookmarkDraft>) => void;
};

/** How the bookmark looks in the channel: its icon and its title. */
export function BookmarkDetail({draft, file, disabled, onChange}: Props) {
  const {formatMessage} = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  async function setEmoji(emoji: string) {
    onChange({emoji});
    if (emoji) {
      await addRecentReaction(serverUrl, [emoji], {prepareRecordsOnly: false});
    }
  }
  const pickEmoji = () => openEmojiPicker(setEmoji, {file, imageUrl: draft.image_url});
  return (
    <Section title={formatMessage(messages.title)}>
      <View style={styles.row}>
        <TouchFeedback
          onPress={() => pickEmoji()}
          disabled={disabled}
          style={styles.iconButton}
          accessibilityLabel={formatMessage(messages.emoji)}
          testID='channel_bookmark.emoji.button'
        >
          <BookmarkIcon emoji={draft.emoji} file={file} imageUrl={draft.image_url} />
          <VimbraIcon name='chevron-down' size={16} color={theme.centerChannelColor} />
        </TouchFeedback>
        <View style={styles.field}>
          <FloatingTextInput
            value={draft.display_name}
            onChangeText={(text) => onChange({display_name: text})}
            editable={!disabled}
            disableFullscreenUI
            accessibilityLabel={formatMessage(messages.title)}
            testID='channel_bookmark.title.input'
          />
        </View>
      </View>
    </Section>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {flexDirection: 'row', alignItems: 'center', gap: 8},
  iconButton: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    width: 64,
    height: 48,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
  },
  field: {flex: 1},
}));
