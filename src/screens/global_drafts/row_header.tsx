import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {FormattedTime} from '@/components/dates/formatted_time';
import {useClock} from '@/components/dates/use_clock';
import {FormattedText} from '@/components/formatted_text';
import {Tag} from '@/components/labels/tag';
import {ProfileImage} from '@/components/user/profile_picture/image';
import {VimbraIcon} from '@/components/vimbra_icon';
import {SENT_BUT_NOT_DELETED} from '@/constants/draft';
import {General} from '@/constants/general';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeDmPartner} from '@/database/queries/direct_partner';
import {useServer} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {getErrorStringFromCode} from './error_text';
import {errorCodeOf, isScheduledPostModel, type Unsent} from './unsent';

const PICTURE_SIZE = 20;

const messages = defineMessages({
  sent: {id: 'scheduled_post.header.sent', defaultMessage: 'Sent'},
  inThread: {id: 'channel_info.thread_in', defaultMessage: 'Thread in:'},
  toUser: {id: 'channel_info.draft_to_user', defaultMessage: 'To:'},
  inChannel: {id: 'channel_info.draft_in_channel', defaultMessage: 'In:'},
});

/** When the message goes out, where to, and when it was last changed. */
export function DraftAndScheduledPostHeader({post, channel}: {post: Unsent; channel: ChannelModel}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const {zone, isMilitaryTime, sendOn} = useClock();
  const receiver = useObserved(() => observeDmPartner(database, channel.id), [database, channel.id]);
  const errorCode = errorCodeOf(post);
  const label = channel.type === General.DM_CHANNEL ? messages.toUser : messages.inChannel;
  return (
    <>
      {(isScheduledPostModel(post) || errorCode !== '') && (
        <View style={styles.schedule}>
          {isScheduledPostModel(post) && (
            <Text style={styles.faint}>
              {errorCode === SENT_BUT_NOT_DELETED ? intl.formatMessage(messages.sent) : sendOn(post.scheduledAt)}
            </Text>
          )}
          {errorCode !== '' && (
            <Tag message={getErrorStringFromCode(intl, errorCode)} icon='alert-outline' type='danger' size='xs' />
          )}
        </View>
      )}
      <View style={styles.line}>
        <FormattedText {...(post.rootId ? messages.inThread : label)} style={styles.label} />
        <View style={styles.picture}>
          {receiver ? (
            <ProfileImage author={receiver} size={PICTURE_SIZE} />
          ) : (
            <VimbraIcon name='globe' size={14} color={styles.faint.color} />
          )}
        </View>
        <Text numberOfLines={1} style={[styles.label, styles.name]}>
          {channel.displayName}
        </Text>
        <FormattedTime value={post.updateAt} timezone={zone} isMilitaryTime={isMilitaryTime} style={styles.faint} />
      </View>
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  schedule: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 4, marginBottom: 8},
  line: {flexDirection: 'row', alignItems: 'center', gap: 6},
  faint: {...typography('Body', 75), color: changeOpacity(theme.centerChannelColor, 0.8)},
  label: {...typography('Body', 75, 'SemiBold'), color: changeOpacity(theme.centerChannelColor, 0.8)},
  name: {flex: 1},
  picture: {
    width: PICTURE_SIZE,
    height: PICTURE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: PICTURE_SIZE / 2,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
}));
