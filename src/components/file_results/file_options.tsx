import {defineMessages, useIntl} from 'react-intl';
import {type LayoutRectangle, Modal, useWindowDimensions, View} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {useServerUrl} from '@/database/server_context';
import {showPermalink} from '@/managers/navigation/permalink';
import {useIsSeen} from '@/managers/security/cover';
import {useDropSecondPress} from '@/platform/focus';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import type {FileInfo} from '@/types/file';
import {startDetached} from '@/utils/detached';
import {useBackKey} from '@/utils/hooks/use_back_key';

import {copyPublicLink} from '../files/copy_public_link';
import {type MenuRules, offersFor} from '../files/offers';
import {OptionItem} from '../option_item';
import type {IconName} from '../vimbra_icon';

/** The card's place in the window. */
export type Anchor = LayoutRectangle;

const GAP = 4;

const labels = defineMessages({
  copyLink: {id: 'screen.search.results.file_options.copy_link', defaultMessage: 'Copy link'},
  download: {id: 'screen.search.results.file_options.download', defaultMessage: 'Download'},
  openInChannel: {id: 'screen.search.results.file_options.open_in_channel', defaultMessage: 'Open in channel'},
});

type Props = {file: FileInfo; rules: MenuRules; anchor: Anchor; onDownload: () => void; onClose: () => void};

/** A menu that floats below a file's card or, in the lower half of the window, above it. */
export function FileOptions({file, rules, anchor, onDownload, onClose}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const styles = getStyles(useTheme());
  const {width, height} = useWindowDimensions();
  // This menu's window lies above `GateCover`, so it must hide itself while a gate is closed.
  const isSeen = useIsSeen();
  useDropSecondPress();
  const offers = offersFor(serverUrl, file, rules);
  const {id, post_id: postId} = file;
  // In a browser, Escape would otherwise also reach the screen beneath.
  useBackKey(() => onClose());

  const place = {
    right: width - anchor.x - anchor.width,
    ...(anchor.y > height / 2 ? {bottom: height - anchor.y + GAP} : {top: anchor.y + anchor.height + GAP}),
  };
  const option = (name: keyof typeof labels, icon: IconName, run: () => unknown) => (
    <OptionItem
      type='default'
      label={intl.formatMessage(labels[name])}
      icon={icon}
      action={() => {
        onClose();
        startDetached(Promise.resolve(run()), 'An option of a file');
      }}
      testID={`file_options.${name}`}
    />
  );
  return (
    <Modal visible={isSeen} transparent statusBarTranslucent navigationBarTranslucent onRequestClose={onClose}>
      <View style={[styles.menu, place]}>
        {offers.download && option('download', 'download-outline', onDownload)}
        {postId ? option('openInChannel', 'globe', () => showPermalink(serverUrl, '', postId)) : null}
        {offers.copyLink && id ? option('copyLink', 'link-variant', () => copyPublicLink(serverUrl, id)) : null}
      </View>
      {/* The backdrop comes last, since the first control gets the focus. */}
      <PressArea onPress={onClose} role='none' tabIndex={-1} style={styles.backdrop} />
    </Modal>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  backdrop: {position: 'absolute', inset: 0, backgroundColor: 'rgba(0, 0, 0, 0.5)', cursor: 'auto'},
  menu: {
    position: 'absolute',
    zIndex: 1,
    width: 252,
    paddingHorizontal: 20,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
    boxShadow: '0 8px 24px rgba(0, 0, 0, 0.12)',
  },
}));
