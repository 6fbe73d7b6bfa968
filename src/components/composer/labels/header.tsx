import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {PostPriorityLabel} from '@/components/labels/post_priority_label';
import {Tag} from '@/components/labels/tag';
import {VimbraIcon} from '@/components/vimbra_icon';
import {PostPriorityColors} from '@/constants/post';
import {readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import type {BurnOnReadConfig} from '@/types/draft';
import type {PostPriority} from '@/types/post';
import {formatTime} from '@/utils/time';

type Props = {
  postPriority?: PostPriority;
  postBoRConfig?: Pick<BurnOnReadConfig, 'enabled' | 'borDurationSeconds'>;
  noMentionsError?: boolean;
  /** The room at the row's sides. */
  inset?: number;
};

/** Tells what a message carries besides its text. */
export function DraftInputHeader({postPriority, postBoRConfig, noMentionsError, inset = 12}: Props) {
  const {centerChannelBg, onlineIndicator} = useTheme();
  const color = readableWith(centerChannelBg, onlineIndicator);
  const {priority, requested_ack, persistent_notifications} = postPriority ?? {};
  if (!priority && !requested_ack && !persistent_notifications && !postBoRConfig?.enabled) {
    return null;
  }
  return (
    <View style={[styles.row, {paddingHorizontal: inset}]}>
      {priority ? <PostPriorityLabel label={priority} /> : null}
      {requested_ack && <VimbraIcon name='check-circle-outline' size={14} color={color} />}
      {requested_ack && !priority && (
        <FormattedText
          id='requested_ack.title'
          defaultMessage='Request Acknowledgements'
          style={[styles.text, {color}]}
        />
      )}
      {persistent_notifications && <VimbraIcon name='bell-ring-outline' size={14} color={PostPriorityColors.URGENT} />}
      {persistent_notifications && noMentionsError && (
        <FormattedText
          id='persistent_notifications.error.no_mentions.title'
          defaultMessage='Recipients must be @mentioned'
          style={[styles.text, {color: PostPriorityColors.URGENT}]}
        />
      )}
      {postBoRConfig?.enabled && <BoRLabel durationSeconds={postBoRConfig.borDurationSeconds} />}
    </View>
  );
}

function BoRLabel({durationSeconds}: {durationSeconds: number}) {
  const intl = useIntl();
  const message = intl.formatMessage(
    {id: 'burn_on_read.label.title', defaultMessage: 'BURN ON READ ({duration})'},
    {duration: formatTime(durationSeconds, intl, {long: true})},
  );
  return <Tag message={message} icon='fire' type='dangerDim' size='xs' testID='bor_label' />;
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 7, paddingTop: 8},
  text: typography('Body', 75),
});
