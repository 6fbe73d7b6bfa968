import {StyleSheet, View} from 'react-native';

import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {useTheme} from '@/theme/provider';
import {type FileType, getFileType} from '@/utils/file/kinds';

const BLUE = '#338AFF';
const GREEN = '#1CA660';
const GREY = '#999999';
const RED = '#ED522A';

const LOOKS: Record<FileType | 'broken', [icon: IconName, color: string]> = {
  audio: ['file-audio-outline-large', BLUE],
  broken: ['file-image-broken-outline-large', GREY],
  code: ['file-code-outline-large', BLUE],
  image: ['file-image-outline-large', BLUE],
  other: ['file-generic-outline-large', BLUE],
  patch: ['file-patch-outline-large', BLUE],
  pdf: ['file-pdf-outline-large', RED],
  presentation: ['file-powerpoint-outline-large', RED],
  spreadsheet: ['file-excel-outline-large', GREEN],
  text: ['file-text-outline-large', GREY],
  video: ['file-video-outline-large', BLUE],
  word: ['file-word-outline-large', BLUE],
  zip: ['file-zip-outline-large', BLUE],
};

type Props = {
  file?: {extension?: string};
  /** A picture that could not be loaded. */
  failed?: boolean;
  iconSize?: number;
  backgroundColor?: string;
};

export function FileIcon({file, failed, iconSize = 48, backgroundColor}: Props) {
  const theme = useTheme();
  const [icon, color] = LOOKS[failed ? 'broken' : getFileType(file)];
  return (
    <View style={[styles.box, {backgroundColor: backgroundColor ?? theme.centerChannelBg}]}>
      <VimbraIcon name={icon} size={iconSize} color={color} />
    </View>
  );
}

const styles = StyleSheet.create({
  box: {alignItems: 'center', justifyContent: 'center', borderRadius: 4},
});
