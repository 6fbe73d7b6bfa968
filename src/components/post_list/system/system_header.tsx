import {View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {VeskMark} from '@/components/vesk_mark';
import {PROFILE_PICTURE_SIZE} from '@/constants/view';
import {useTheme} from '@/theme/provider';

import {getHeaderStyles, OnlyVisibleToYou, PostTime} from '../post/header/parts';

export function SystemAvatar() {
  return <VeskMark size={PROFILE_PICTURE_SIZE} />;
}

export function SystemHeader({createAt, isOnlyForViewer}: {createAt: number; isOnlyForViewer?: boolean}) {
  const styles = getHeaderStyles(useTheme());
  return (
    <View style={styles.line}>
      <FormattedText
        id='post_info.system'
        defaultMessage='System'
        style={styles.name}
        testID='post_header.display_name'
      />
      <PostTime createAt={createAt} />
      {isOnlyForViewer && <OnlyVisibleToYou />}
    </View>
  );
}
