import {useState} from 'react';
import {useIntl} from 'react-intl';
import {ScrollView, Text, View} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {device} from '@/platform/device';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {displayUsername} from '@/utils/user';

import {CallAvatar} from '../../call_avatar';
import type {CurrentCallView} from '../../current_call_view';
import {useHostMenus} from '../../host_menus';
import {sortSessions} from '../../sessions';
import type {CallSession, CurrentCall} from '../../state';
import {arrange, type CardSize, cellOf} from './arrangement';

const LEAST_DESK_WIDTH = 1200;

type Props = CurrentCallView & {
  /** Whether something else, such as captions, needs room, too. */
  isCrowded: boolean;
  /** Called for a press on the room around the cards. */
  onPress?: () => void;
};

/** Everybody in the call. Beside a shared screen they stand in one row that scrolls. */
export function ParticipantGrid({call, sessions, isCrowded, onPress}: Props) {
  const styles = getStyles(useTheme());
  const intl = useIntl();
  const {hostControlsAvailable, open, openProfile} = useHostMenus();
  const [area, setArea] = useState({width: 0, height: 0});
  const isStrip = Boolean(call.screenOn);
  const participants = sortSessions(intl.locale, sessions, call.screenOn);
  const {size, isCentred} = arrange(area, participants.length, {
    isStrip,
    isCrowded,
    isDesk: device.hasMouse() && area.width >= LEAST_DESK_WIDTH,
  });

  const Frame = onPress ? PressArea : View;
  return (
    <ScrollView
      horizontal={isStrip}
      onLayout={({nativeEvent: {layout}}) => layout.width > 0 && setArea({width: layout.width, height: layout.height})}
      overScrollMode='never'
      style={[styles.area, isStrip && {minHeight: cellOf(size).height}]}
      contentContainerStyle={[styles.content, isCentred && (isStrip ? {minWidth: area.width} : styles.filling)]}
      testID='users-list'
    >
      <Frame
        onPress={onPress}
        role='group'
        accessibilityLabel={intl.formatMessage({id: 'mobile.calls_participants', defaultMessage: 'Participants'})}
        style={[styles.cards, isStrip && styles.strip]}
      >
        {participants.map((session) => (
          <ParticipantCard
            key={session.sessionId}
            call={call}
            session={session}
            size={size}
            onPress={hostControlsAvailable ? () => open(session) : undefined}
            onLongPress={() => (hostControlsAvailable ? open(session) : openProfile(session))}
          />
        ))}
      </Frame>
    </ScrollView>
  );
}

type CardProps = {
  call: CurrentCall;
  session: CallSession;
  size: CardSize;
  onPress?: () => void;
  onLongPress: () => void;
};

function ParticipantCard({call, session, size, ...presses}: CardProps) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const {formatMessage, locale} = useIntl();
  const {sessionId, userId, userModel, muted, raisedHand, reaction} = session;
  return (
    <PressArea
      {...presses}
      style={({pressed}) => [styles.card, cellOf(size), pressed && styles.pressed]}
      testID={`call.participant.${sessionId}`}
    >
      <CallAvatar
        userModel={userModel}
        serverUrl={call.serverUrl}
        size={size.avatar}
        speaking={Boolean(call.voiceOn[sessionId])}
        muted={muted}
        sharingScreen={sessionId === call.screenOn}
        raisedHand={raisedHand > 0}
        reaction={reaction?.emoji}
      />
      <View style={[styles.names, {width: size.name}]}>
        <Text numberOfLines={1} style={styles.name}>
          {displayUsername(userModel, locale)}
        </Text>
        {sessionId === call.mySessionId && (
          <Text style={styles.you}>{formatMessage({id: 'mobile.calls_you', defaultMessage: '(you)'})}</Text>
        )}
      </View>
      {userId === call.hostId && (
        <Text style={styles.host}>{formatMessage({id: 'mobile.calls_host', defaultMessage: 'host'})}</Text>
      )}
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  area: {flex: 1},
  content: {alignItems: 'stretch'},
  filling: {flexGrow: 1},
  cards: {
    flexGrow: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    alignItems: 'center',
    justifyContent: 'center',
  },
  strip: {flexWrap: 'nowrap'},
  card: {alignItems: 'center', borderRadius: 8},
  pressed: {backgroundColor: changeOpacity(theme.buttonColor, 0.08)},
  names: {flexDirection: 'row', justifyContent: 'center', gap: 4},
  name: {...typography('Body', 100, 'SemiBold'), flexShrink: 1, color: theme.buttonColor},
  you: {...typography('Body', 100, 'SemiBold'), color: theme.buttonColor},
  host: {
    ...typography('Heading', 25),
    paddingHorizontal: 4,
    borderRadius: 4,
    textTransform: 'uppercase',
    color: '#fff',
    backgroundColor: changeOpacity('#ffffff', 0.16),
  },
}));
