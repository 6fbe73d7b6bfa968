import {EmojiWrapper} from '@/components/emoji';
import {FileIcon} from '@/components/files/file_icon';
import {CachedImage} from '@/components/pictures/cached_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useTheme} from '@/theme/provider';
import type {FileInfo} from '@/types/file';
import {imageCacheId} from '@/utils/image_cache_id';

type Props = {emoji?: string | null; file?: FileInfo; imageUrl?: string | null};

const PICTURE = {width: 20, height: 20, borderRadius: 2};

export function BookmarkIcon({emoji, file, imageUrl}: Props) {
  const theme = useTheme();
  const {hasFailed, noteFailure} = useFailedUris();
  if (emoji) {
    return <EmojiWrapper emojiName={emoji.replaceAll(':', '')} size={19} />;
  }
  if (file) {
    return <FileIcon file={file} iconSize={24} />;
  }
  if (imageUrl && !hasFailed(imageUrl)) {
    return (
      <CachedImage
        id={imageCacheId.bookmark(imageUrl)}
        source={{uri: imageUrl}}
        style={PICTURE}
        onError={() => noteFailure(imageUrl)}
      />
    );
  }
  return <VimbraIcon name='book-outline' size={22} color={theme.centerChannelColor} />;
}
