import {StyleSheet, View} from 'react-native';

import {ProgressBar} from '@/components/states/progress_bar';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {FileCard, type FileCardOptions} from './file_card';
import {FileIcon} from './file_icon';
import type {FileRules} from './open_file';
import {useDownloadFileAndPreview} from './use_download_and_preview';

/** A card whose press downloads the file and opens it. */
export function DocumentFile({canDownloadFiles, enableSecureFilePreview, ...card}: FileCardOptions & FileRules) {
  const {buttonBg} = useTheme();
  const {downloading, progress, toggleDownloadAndPreview} = useDownloadFileAndPreview({
    canDownloadFiles,
    enableSecureFilePreview,
  });
  const track = {backgroundColor: changeOpacity(buttonBg, 0.24)};
  const icon = (
    <View>
      <FileIcon file={card.file} backgroundColor='transparent' />
      {downloading && <ProgressBar progress={progress} color={buttonBg} style={track} containerStyle={styles.bar} />}
    </View>
  );
  return <FileCard {...card} icon={icon} onPress={() => toggleDownloadAndPreview(card.file)} />;
}

const styles = StyleSheet.create({
  bar: {position: 'absolute', left: 2, right: 2, bottom: -4, paddingVertical: 0, pointerEvents: 'none'},
});
