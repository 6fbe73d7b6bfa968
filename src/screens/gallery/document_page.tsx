import {type MessageDescriptor, useIntl} from 'react-intl';
import {StyleSheet, Text, useWindowDimensions, View} from 'react-native';

import {Button} from '@/components/button';
import type {DownloadAction} from '@/components/files/download_with_action';
import {FileIcon} from '@/components/files/file_icon';
import type {FileRules} from '@/components/files/open_file';
import {THEMES} from '@/constants/themes';
import {useServerUrl} from '@/database/server_context';
import {typography} from '@/theme/typography';
import type {GalleryItem} from '@/types/gallery';
import {readableName} from '@/utils/text';

import {previewOf} from './rules';
import {TapArea} from './tap_area';

export type PageProps = {
  item: GalleryItem;
  rules: FileRules;
  /** Set while another page is shown, or a download is running. */
  disabled: boolean;
  onDownload: (action: DownloadAction) => void;
  toggleBars: () => void;
};

export function DocumentPage(page: PageProps) {
  const {canOpen, note} = previewOf(useServerUrl(), page.item, page.rules);
  const text = useIntl().formatMessage({id: 'gallery.open_file', defaultMessage: 'Open file'});
  return (
    <FileNotice
      {...page}
      note={note}
      button={canOpen ? {text, onPress: () => page.onDownload('opening')} : undefined}
    />
  );
}

type NoticeProps = PageProps & {note?: MessageDescriptor; button?: {text: string; onPress: () => void}};

/** Replaces a file that the gallery cannot draw. */
export function FileNotice({item, disabled, toggleBars, note, button}: NoticeProps) {
  const {formatMessage} = useIntl();
  // A phone that lies on its side has little room between the bars.
  const iconSize = Math.min(120, useWindowDimensions().height / 5);
  return (
    <View style={styles.page}>
      <FileIcon file={item} iconSize={iconSize} backgroundColor='transparent' />
      <Text numberOfLines={2} style={styles.name}>
        {readableName(item.name)}
      </Text>
      {note && <Text style={styles.note}>{formatMessage(note)}</Text>}
      <TapArea onTap={toggleBars} />
      {button && <Button {...button} theme={THEMES.onyx} size='lg' disabled={disabled} />}
    </View>
  );
}

const styles = StyleSheet.create({
  page: {flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16, paddingHorizontal: 24},
  name: {...typography('Body', 200, 'SemiBold'), maxWidth: 600, textAlign: 'center', color: '#FFF'},
  note: {...typography('Body', 100, 'SemiBold'), maxWidth: 600, textAlign: 'center', color: '#FFF', opacity: 0.64},
});
