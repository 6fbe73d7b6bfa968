import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {BottomSheet} from '@/components/bottom_sheet/bottom_sheet';
import {SheetList} from '@/components/bottom_sheet/list';
import {EmojiWrapper} from '@/components/emoji';
import {Tag} from '@/components/labels/tag';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {ProfilePicture} from '@/components/user/profile_picture';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {ITEM_HEIGHT} from '@/constants/view';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {displayUsername} from '@/utils/user';

import {useCurrentCallView} from '../current_call_view';
import {hostMuteOthers} from '../host';
import {useHostMenus} from '../host_menus';
import {sortSessions} from '../sessions';
import type {CallSession, CurrentCall} from '../state';

export function CallParticipants() {
  const {locale} = useIntl();
  const {call, sessions} = useCurrentCallView() ?? {};
  const participants = sortSessions(locale, sessions);
  return (
    <BottomSheet
      screen={Screens.CALL_PARTICIPANTS}
      fits='list'
      renderContent={() => call && <Participants call={call} participants={participants} />}
      testID='call_participants'
    />
  );
}

function Participants({call, participants}: {call: CurrentCall; participants: CallSession[]}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {formatMessage} = useIntl();
  const {hostControlsAvailable, open} = useHostMenus();
  const canMuteOthers = hostControlsAvailable && participants.some(isUnmutedOther);

  function isUnmutedOther({muted, userId}: CallSession) {
    return !muted && userId !== call.myUserId;
  }

  const title = (
    <View style={styles.titleRow}>
      <Text role='heading' numberOfLines={2} style={styles.title}>
        {formatMessage({id: 'mobile.calls_participants', defaultMessage: 'Participants'})}
      </Text>
      <Text style={styles.count}>{participants.length}</Text>
      {canMuteOthers && (
        <TouchFeedback
          onPress={() => startDetached(hostMuteOthers(call), 'Muting the others in a call')}
          hitSlop={8}
          style={styles.muteOthers}
          testID='call_participants.mute_others'
        >
          <VimbraIcon name='microphone-off' size={16} color={theme.buttonBg} />
          <Text numberOfLines={1} style={styles.muteOthersText}>
            {formatMessage({id: 'mobile.calls_mute_others', defaultMessage: 'Mute others'})}
          </Text>
        </TouchFeedback>
      )}
    </View>
  );
  return (
    <SheetList
      ListHeaderComponent={title}
      data={participants}
      keyExtractor={({sessionId}) => sessionId}
      renderItem={({item}) => <Participant call={call} session={item} onPress={() => open(item)} />}
    />
  );
}

function Participant({call, session, onPress}: {call: CurrentCall; session: CallSession; onPress: () => void}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {formatMessage, locale} = useIntl();
  const {sessionId, userId, userModel, reaction, raisedHand, muted} = session;
  return (
    <TouchFeedback type='native' onPress={onPress} style={styles.row} testID='users-list'>
      <ProfilePicture author={userModel} url={call.serverUrl} size={32} showStatus={false} />
      <View style={styles.names}>
        <Text numberOfLines={1} style={styles.name}>
          {displayUsername(userModel, locale)}
        </Text>
        {sessionId === call.mySessionId && (
          <Text style={styles.you}>{formatMessage({id: 'mobile.calls_you', defaultMessage: '(you)'})}</Text>
        )}
        {userId === call.hostId && <Tag message={{id: 'mobile.calls_host', defaultMessage: 'host'}} uppercase />}
      </View>
      {reaction && <EmojiWrapper emojiName={reaction.emoji.name} literal={reaction.emoji.literal} size={20} />}
      {raisedHand > 0 && (
        <Sign
          icon='hand-right'
          color={theme.awayIndicator}
          name={formatMessage({id: 'mobile.calls_hand_is_up', defaultMessage: 'Has raised a hand'})}
        />
      )}
      {sessionId === call.screenOn && (
        <Sign
          icon='monitor'
          color={theme.dndIndicator}
          name={formatMessage({id: 'mobile.calls_shares_screen', defaultMessage: 'Shares a screen'})}
        />
      )}
      {muted ? (
        <Sign
          icon='microphone-off'
          color={changeOpacity(theme.centerChannelColor, 0.8)}
          name={formatMessage({id: 'mobile.calls_is_muted', defaultMessage: 'Muted'})}
        />
      ) : (
        <Sign
          icon='microphone'
          color={changeOpacity(theme.centerChannelColor, 0.8)}
          name={formatMessage({id: 'mobile.calls_is_unmuted', defaultMessage: 'Not muted'})}
        />
      )}
    </TouchFeedback>
  );
}

function Sign({icon, color, name}: {icon: IconName; color: string; name: string}) {
  return <VimbraIcon name={icon} size={24} color={color} accessibilityLabel={name} />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  // In large letters, the button stands below the title.
  titleRow: {flexShrink: 0, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8, marginBottom: 12},
  title: {...typography('Heading', 600), flexShrink: 1, color: theme.centerChannelColor},
  count: {
    ...typography('Body', 75, 'SemiBold'),
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 10,
    color: changeOpacity(theme.centerChannelColor, 0.8),
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  muteOthers: {flexDirection: 'row', alignItems: 'center', gap: 6, marginLeft: 'auto'},
  muteOthersText: {...typography('Body', 100, 'SemiBold'), color: theme.buttonBg},
  row: {
    minHeight: ITEM_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    marginHorizontal: -20,
    paddingHorizontal: 20,
  },
  names: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8},
  name: {...typography('Body', 200), flexShrink: 1, color: theme.centerChannelColor},
  you: {...typography('Body', 200), color: changeOpacity(theme.centerChannelColor, 0.8)},
}));
