import {StyleSheet, View} from 'react-native';

import {EmojiWrapper} from '@/components/emoji';
import {VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

/** The emoji of a status, or the face that stands for none. */
export function StatusIcon({emoji}: {emoji?: string}) {
  const color = dimmedColor(useTheme());
  return (
    <View style={styles.box}>
      {emoji ? (
        <EmojiWrapper emojiName={emoji} size={20} />
      ) : (
        <VimbraIcon name='emoticon-happy-outline' size={24} color={color} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({box: {width: 24, height: 24, alignItems: 'center', justifyContent: 'center'}});
