import {memo} from 'react';
import {useIntl} from 'react-intl';
import {View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {General} from '@/constants/general';
import {useRecord} from '@/database/hooks';
import {useIsTablet} from '@/platform/device';
import {useTheme} from '@/theme/provider';
import {isDMorGM} from '@/utils/channel';
import {type AnyChannel, channelFields} from '@/utils/fields';
import {getUserIdFromChannelName, markAsOwnName} from '@/utils/user';

import {VimbraIcon} from '../vimbra_icon';
import {ChannelBody} from './channel_body';
import {ChannelIcon} from './channel_icon';
import {MentionBadge} from './mention_badge';
import {type RowFlags, useRowState} from './row_state';
import {spokenName} from './spoken_name';
import {getStyleSheet, nameColor, rowStyle} from './styles';

type Props = RowFlags & {
  channel: AnyChannel;
  /** Left out where the row is part of something else that takes the press. */
  onPress?: (channel: AnyChannel) => void;
  /** Also shows the name that stands in the channel's links. */
  showChannelName?: boolean;
  isOnCenterBg?: boolean;
  isOnHome?: boolean;
  testID?: string;
};

/** The row of a channel in any list. It shows the name at once, and the state as soon as that has been read. */
export const ChannelItem = memo(function ChannelItem(props: Props) {
  const {channel, onPress, isOnCenterBg, isOnHome, testID = 'channel_item'} = props;
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyleSheet(theme);
  const isTablet = useIsTablet();
  const fields = channelFields(useRecord(channel));
  const state = useRowState(fields, {...props, shouldHighlightActive: isTablet && props.shouldHighlightActive});

  const {currentUserId, mentionsCount = 0, teamDisplayName, isMuted, isActive} = state ?? {};
  const look = {isUnread: state?.isUnread || mentionsCount > 0, isMuted, isActive, isOnCenterBg};
  const teammateId =
    currentUserId && fields.type === General.DM_CHANNEL ? getUserIdFromChannelName(currentUserId, fields.name) : '';
  const displayName = teammateId === currentUserId ? markAsOwnName(intl, fields.displayName) : fields.displayName;
  const fullName = teamDisplayName ? `${displayName}, ${teamDisplayName}` : displayName;

  const Frame = onPress ? TouchFeedback : View;
  return (
    <Frame
      {...(onPress && {litOnHover: !isActive, isFlush: !isOnHome})}
      onPress={onPress && (() => onPress(channel))}
      style={[rowStyle(theme, {isActive, isOnHome}), Boolean(teamDisplayName) && !isTablet && styles.withTeam]}
      accessibilityLabel={spokenName(intl, fullName, look.isUnread && !isMuted, mentionsCount)}
      aria-selected={isActive || undefined}
      testID={`${testID}.${fields.name}`}
    >
      <ChannelIcon
        {...look}
        name={fields.name}
        type={fields.type}
        shared={fields.shared}
        isArchived={fields.deleteAt > 0}
        hasDraft={state?.hasDraft}
        membersCount={state?.membersCount}
        size={24}
        style={styles.icon}
      />
      <ChannelBody
        displayName={displayName}
        channelName={props.showChannelName && !isDMorGM(fields) ? fields.name : ''}
        teamDisplayName={teamDisplayName}
        teammateId={teammateId}
        look={look}
      />
      <View style={styles.filler} />
      {/* Lists reuse this row for other channels. The key keeps the previous channel's badge from fading out here. */}
      {state && props.shouldHighlightState && (
        <MentionBadge
          key={fields.id}
          count={mentionsCount}
          isMuted={isMuted}
          isOnCenterBg={isOnCenterBg}
          testID={`${testID}.${fields.name}.badge`}
        />
      )}
      {state?.hasCall && (
        <VimbraIcon name='phone-in-talk' size={16} color={nameColor(theme, look)} style={styles.hasCall} />
      )}
    </Frame>
  );
});
