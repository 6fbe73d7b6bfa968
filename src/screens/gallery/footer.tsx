import {defineMessages} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {GALLERY_FOOTER_HEIGHT} from '@/constants/gallery';
import type {GalleryItem} from '@/types/gallery';

import {Action} from './action';
import {Origin} from './origin';
import type {FooterAction} from './rules';

const labels = defineMessages({
  copying: {id: 'screen.search.results.file_options.copy_link', defaultMessage: 'Copy link'},
  downloading: {id: 'screen.search.results.file_options.download', defaultMessage: 'Download'},
  sharing: {id: 'channel_bookmark.share_option', defaultMessage: 'Share'},
});

const BUTTONS = {
  copying: {iconName: 'link-variant', testID: 'gallery.footer.copy_public_link.button'},
  downloading: {iconName: 'download-outline', testID: 'gallery.footer.download.button'},
  sharing: {iconName: 'export-variant', testID: 'gallery.footer.share.button'},
} as const;

type Props = {item: GalleryItem; actions: FooterAction[]; disabled: boolean; onAction: (action: FooterAction) => void};

export function Footer({item, actions, disabled, onAction}: Props) {
  const {bottom, left, right} = useSafeAreaInsets();
  const room = {
    height: GALLERY_FOOTER_HEIGHT + bottom,
    paddingBottom: bottom,
    paddingLeft: left + 20,
    paddingRight: right + 12,
  };
  return (
    <View style={[styles.bar, room]}>
      <Origin item={item} />
      {actions.map((action) => (
        <Action
          key={action}
          {...BUTTONS[action]}
          label={labels[action]}
          disabled={disabled}
          onPress={() => onAction(action)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderTopWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.4)',
    backgroundColor: '#000',
  },
});
