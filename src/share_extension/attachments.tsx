import {useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';

import {RemoveButton} from '@/components/button/remove_button';
import {UploadItemShared} from '@/components/files/upload_item';
import type {SharedItem} from '@/platform/share_entry';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';

import {ErrorLabel} from './error_label';
import {isRefused, type Limits} from './limits';

type Props = {
  files: readonly SharedItem[];
  /** Unknown without a server. */
  limits?: Limits;
  problem?: string;
  onRemove: (file: SharedItem) => void;
};

/** Only one of several files can be removed: a lone one is all that was shared. */
export function Attachments({files, limits, problem, onRemove}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const item = (file: SharedItem) => (
    <UploadItemShared
      file={fileInfoOf(file)}
      fullWidth={files.length === 1}
      hasError={limits && isRefused(file, limits)}
      testID={`shared_upload_item_${file.filename}`}
    />
  );
  return (
    <View style={styles.block} testID='share_extension.attachments'>
      {files.length === 1 ? (
        item(files[0])
      ) : (
        <>
          <ScrollView
            horizontal
            keyboardShouldPersistTaps='handled'
            style={styles.strip}
            contentContainerStyle={styles.row}
          >
            {files.map((file) => (
              <View key={file.value}>
                {item(file)}
                <RemoveButton
                  onPress={() => onRemove(file)}
                  accessibilityLabel={intl.formatMessage(
                    {id: 'upload_item.remove', defaultMessage: 'Remove {name}'},
                    {name: file.filename},
                  )}
                />
              </View>
            ))}
          </ScrollView>
          <Text style={styles.count}>
            {intl.formatMessage(
              {id: 'share_extension.multiple_label', defaultMessage: '{count, number} attachments'},
              {count: files.length},
            )}
          </Text>
        </>
      )}
      {problem && <ErrorLabel text={problem} />}
    </View>
  );
}

function fileInfoOf({value, filename = '', extension = '', type = '', size = 0, width, height}: SharedItem): FileInfo {
  return {localPath: value, name: filename, extension, mime_type: type, size, width, height};
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  block: {gap: 8},
  // From edge to edge, past the padding of the page.
  strip: {marginHorizontal: -20},
  row: {gap: 12, paddingHorizontal: 20, paddingTop: 8},
  count: {...typography('Body', 75), color: dimmedColor(theme)},
}));
