import {useEffect, useEffectEvent} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {keepForUpload} from '@/actions/local/picked_files';
import {RemoveButton} from '@/components/button/remove_button';
import {FilePickerUtil} from '@/components/composer/attachments/file_picker';
import {FileIcon} from '@/components/files/file_icon';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {ProgressBar} from '@/components/states/progress_bar';
import {VimbraIcon} from '@/components/vimbra_icon';
import {DEFAULT_SERVER_MAX_FILE_SIZE} from '@/constants/draft';
import {useObserved} from '@/database/hooks';
import {observeConfigIntValue} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';
import {getFormattedFileSize} from '@/utils/file/size';
import {fileSizeWarning} from '@/utils/file/upload';

import {Section} from './section';
import {useBookmarkUpload} from './use_upload';

/** The picker opens after this time, when the screen has slid in. */
const PICKER_DELAY_MS = 500;

const messages = defineMessages({
  title: {id: 'channel_bookmark.add.file_title', defaultMessage: 'Attachment'},
  failed: {id: 'channel_bookmark.add.file_upload_error', defaultMessage: 'Error uploading file. Please try again.'},
  replace: {id: 'channel_bookmark.add.file_replace', defaultMessage: 'Choose another file'},
  retry: {id: 'loading_error.retry', defaultMessage: 'Retry'},
});

type Props = {
  channelId: string;
  file?: FileInfo;
  disabled: boolean;
  onPicked: (file: FileInfo) => void;
  onUploaded: (file: FileInfo) => void;
  close: () => unknown;
};

/** The file of a bookmark. If there is none yet, it opens the picker, and closes the editor when nothing is picked. */
export function BookmarkFile({channelId, file, disabled, onPicked, onUploaded, close}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {serverUrl, database} = useServer();
  const maxFileSize =
    useObserved(() => observeConfigIntValue(database, 'MaxFileSize'), [database]) || DEFAULT_SERVER_MAX_FILE_SIZE;
  const {start, progress, hasFailed} = useBookmarkUpload(channelId, onUploaded);

  async function pick() {
    let picked: FileInfo | undefined;
    const keep = async ([chosen]: FileInfo[]) => {
      picked = await keepForUpload(serverUrl, chosen);
    };
    await new FilePickerUtil(intl, keep).attachFileFromFiles();
    if (picked) {
      onPicked(picked);
      start(picked);
    } else if (!file) {
      close();
    }
  }
  const pickFirst = useEffectEvent(() => file ?? pick());
  useEffect(() => {
    const timer = setTimeout(() => pickFirst(), PICKER_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!file) {
    return null;
  }

  function describe({extension, size}: FileInfo) {
    if (hasFailed) {
      return size > maxFileSize ? fileSizeWarning(intl, maxFileSize) : intl.formatMessage(messages.failed);
    }
    return progress === undefined
      ? `${extension} ${getFormattedFileSize(size)}`.toUpperCase()
      : intl.formatMessage(
          {id: 'channel_bookmark.add.file_uploading', defaultMessage: 'Uploading... ({progress}%)'},
          {progress: Math.ceil(progress * 100)},
        );
  }
  return (
    <Section title={intl.formatMessage(messages.title)}>
      <View style={styles.card} testID='channel_bookmark.file'>
        <FileIcon file={file} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name}>
            {file.name.trim()}
          </Text>
          <Text style={[styles.status, hasFailed && styles.failure]}>{describe(file)}</Text>
        </View>
        {hasFailed && (
          <TouchFeedback
            onPress={() => start(file)}
            style={styles.retry}
            accessibilityLabel={intl.formatMessage(messages.retry)}
          >
            <VimbraIcon name='refresh' size={20} color={theme.centerChannelColor} />
          </TouchFeedback>
        )}
        {progress !== undefined && (
          <View style={styles.progress}>
            <ProgressBar progress={progress} color={theme.buttonBg} />
          </View>
        )}
        {!disabled && <RemoveButton onPress={pick} accessibilityLabel={intl.formatMessage(messages.replace)} />}
      </View>
    </Section>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 8,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
  },
  texts: {flex: 1},
  name: {...typography('Body', 200, 'SemiBold'), color: theme.centerChannelColor},
  status: {...typography('Body', 75), color: dimmedColor(theme)},
  failure: {color: theme.errorTextColor},
  retry: {padding: 10, borderRadius: 4},
  progress: {position: 'absolute', left: 0, right: 0, bottom: 0},
}));
