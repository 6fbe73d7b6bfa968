import {defineMessages} from 'react-intl';
import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';

import {AVATAR_COLUMN_WIDTH} from './frame';

const messages = defineMessages({
  both: {id: 'mobile.post_pre_header.pinned_saved', defaultMessage: 'Pinned and Saved'},
  pinned: {id: 'mobile.post_pre_header.pinned', defaultMessage: 'Pinned'},
  saved: {id: 'mobile.post_pre_header.saved', defaultMessage: 'Saved'},
});

/** Stands above a post that is pinned, saved or both. */
export function PreHeader({isPinned, isSaved}: {isPinned: boolean; isSaved: boolean}) {
  const styles = getStyles(useTheme());
  const single = isPinned ? messages.pinned : messages.saved;
  return (
    <View style={styles.line}>
      <View style={styles.icons}>
        {isPinned && <VimbraIcon name='pin' style={styles.icon} />}
        {isSaved && <VimbraIcon name='bookmark' style={styles.icon} />}
      </View>
      <FormattedText
        {...(isPinned && isSaved ? messages.both : single)}
        style={styles.text}
        testID='post_pre_header.text'
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  line: {minHeight: 15, flexDirection: 'row', alignItems: 'center', marginBottom: 3},
  icons: {width: AVATAR_COLUMN_WIDTH, flexDirection: 'row', justifyContent: 'flex-end', gap: 3, paddingRight: 7},
  icon: {fontSize: 14, color: theme.linkColor},
  text: {...typography(), ...textSize(13, 15), color: theme.linkColor},
}));
