import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {Button} from '@/components/button';
import {FormattedRelativeTime} from '@/components/dates/formatted_relative_time';
import {useClock} from '@/components/dates/use_clock';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {useRecord} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {useServerUrl} from '@/database/server_context';
import {inZone} from '@/platform/time';
import {changeOpacity, dimmedColor, readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';

import {callHeadlines, getCallPropsFromPost, isCallOver} from './call_post';
import {useIsCallFull} from './channel_state';
import {joinFromView} from './join';
import {leaveCallConfirmation} from './leave';
import {useCurrentCall, useGlobalCallsState} from './state';

/** The message about a call: with a button to join or leave while it goes on, and afterwards with its length. */
export function CallsCustomMessage({post}: {post: PostModel}) {
  const styles = getStyles(useTheme());
  const call = getCallPropsFromPost(useRecord(post));
  const {title, start_at: startAt, end_at: endAt} = call;
  return (
    <View style={styles.message} testID={`calls.message.${post.id}`}>
      {title !== '' && <Text style={styles.title}>{title}</Text>}
      {isCallOver(call) ? (
        <EndedCall startAt={startAt} endAt={endAt} />
      ) : (
        <OngoingCall channelId={post.channelId} startAt={startAt} />
      )}
    </View>
  );
}

function EndedCall({startAt, endAt}: {startAt: number; endAt: number}) {
  const {formatMessage, locale} = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {zone, isMilitaryTime} = useClock();
  const duration = inZone(endAt, zone).spanSince(startAt, locale);
  return (
    <Card
      icon='phone-hangup'
      iconColor={dimmedColor(theme)}
      discColor={changeOpacity(theme.centerChannelColor, 0.08)}
      headline={formatMessage(callHeadlines.ended)}
    >
      <View style={styles.details}>
        <Text style={styles.detail}>
          {formatMessage({id: 'mobile.calls_ended_at', defaultMessage: 'Ended at'})}{' '}
          {inZone(endAt, zone).clock(isMilitaryTime, locale)}
        </Text>
        <Text style={styles.detail}>•</Text>
        <Text style={styles.detail}>
          {formatMessage({id: 'mobile.calls_lasted', defaultMessage: 'Lasted {duration}'}, {duration})}
        </Text>
      </View>
    </Card>
  );
}

function OngoingCall({channelId, startAt}: {channelId: string; startAt: number}) {
  const {formatMessage} = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <Card
      icon='phone-in-talk'
      iconColor={theme.buttonColor}
      discColor={theme.onlineIndicator}
      headline={formatMessage(callHeadlines.started)}
      button={<CallButton channelId={channelId} />}
    >
      <FormattedRelativeTime value={startAt} style={styles.detail} />
    </Card>
  );
}

function CallButton({channelId}: {channelId: string}) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const current = useCurrentCall();
  const isFull = useIsCallFull(serverUrl, channelId);
  if (useGlobalCallsState().joiningChannelId === channelId) {
    return (
      <Button
        text={intl.formatMessage({id: 'mobile.calls_joining', defaultMessage: 'Joining...'})}
        onPress={() => {}}
        disabled
        showLoader
        backgroundStyle={styles.join}
        textStyle={styles.joinText}
      />
    );
  }
  if (current?.serverUrl === serverUrl && current.channelId === channelId) {
    return (
      <Button
        isDestructive
        iconName='phone-hangup'
        text={intl.formatMessage({id: 'mobile.calls_leave', defaultMessage: 'Leave'})}
        onPress={() => startDetached(leaveCallConfirmation(intl), 'Leaving a call')}
        testID='calls.message.leave'
      />
    );
  }
  return (
    <Button
      iconName='phone-in-talk'
      text={intl.formatMessage({id: 'mobile.calls_join', defaultMessage: 'Join'})}
      onPress={() => startDetached(joinFromView(serverUrl, {channelId, intl}), 'Joining a call')}
      backgroundStyle={isFull ? styles.full : styles.join}
      textStyle={isFull ? styles.fullText : styles.joinText}
      testID='calls.message.join'
    />
  );
}

type CardProps = {
  icon: IconName;
  iconColor: string;
  discColor: string;
  headline: string;
  button?: ReactNode;
  children: ReactNode;
};

function Card({icon, iconColor, discColor, headline, button, children}: CardProps) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.card}>
      <View style={[styles.disc, {backgroundColor: discColor}]}>
        <VimbraIcon name={icon} size={20} color={iconColor} />
      </View>
      <View style={styles.texts}>
        <Text style={styles.headline}>{headline}</Text>
        {children}
      </View>
      {button}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  message: {maxWidth: 480, gap: 8, marginVertical: 6},
  title: {...typography('Heading', 500), color: theme.centerChannelColor},
  card: {
    flexDirection: 'row',
    // On a narrow phone the button stands below the texts.
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
  },
  disc: {width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 20},
  texts: {flexGrow: 1, flexShrink: 1, flexBasis: 90},
  headline: {...typography('Heading', 200), color: theme.centerChannelColor},
  details: {flexDirection: 'row', flexWrap: 'wrap', columnGap: 5},
  detail: {...typography('Body', 75), color: dimmedColor(theme)},
  join: {backgroundColor: readableWith(theme.buttonColor, theme.onlineIndicator)},
  joinText: {color: theme.buttonColor},
  full: {backgroundColor: changeOpacity(theme.centerChannelColor, 0.08)},
  fullText: {color: changeOpacity(theme.centerChannelColor, 0.32)},
}));
