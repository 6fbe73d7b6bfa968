import {useLayoutEffect, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {type Invitee, type InviteOutcome, sendGuestInvites, sendMembersInvites} from '@/actions/remote/invite';
import {NavigationHeaderTitle} from '@/components/navigation_header/title';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {LoadingView} from '@/components/states/loading';
import {PAGE_COLUMN, LIST_COLUMN} from '@/constants/view';
import type {TeamModel} from '@/database/models/team';
import {useServerUrl} from '@/database/server_context';
import {useClose, useFormRequest} from '@/managers/navigation/back';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {useOwnRoute} from '@/platform/router';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {isEmail} from '@/utils/text';
import {isSystemAdmin} from '@/utils/user';

import {GuestOptionRows, NO_OPTIONS} from './guest_options';
import {Selection} from './selection';
import {type InviteSettings, useInviteSettings} from './settings';
import {SendFailure, Summary} from './summary';
import {SelectionTeamBar} from './team_bar';

const messages = defineMessages({
  title: {id: 'invite.title', defaultMessage: 'Invite'},
  summary: {id: 'invite.title.summary', defaultMessage: 'Invite summary'},
  send: {id: 'invite.send_invite', defaultMessage: 'Send'},
});

export function Invite() {
  const settings = useInviteSettings();
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='invite.screen'>
      {settings?.team && <InviteSteps {...settings} team={settings.team} />}
    </SafeAreaView>
  );
}

function InviteSteps({team, user, ...settings}: InviteSettings & {team: TeamModel}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [picked, setPicked] = useState<Invitee[]>([]);
  const [text, setText] = useState('');
  const address = text.trim();
  // Whoever presses "Send" after the last address means that one, too.
  const isAddressMeant = settings.emailInvitationsEnabled && isEmail(address) && !picked.includes(address);
  const invitees = isAddressMeant ? [...picked, address] : picked;
  const [options, setOptions] = useState(NO_OPTIONS);
  const close = useClose();
  const [result, setResult] = useState<InviteOutcome[] | 'failed'>();
  const ask = useFormRequest();
  const [send, isSending] = useOneAtATime(async () => {
    const answer = await ask(() =>
      options.inviteAsGuest
        ? sendGuestInvites(serverUrl, team.id, invitees, options, intl)
        : sendMembersInvites(serverUrl, team, invitees, isSystemAdmin(user?.roles ?? ''), intl),
    );
    setResult('error' in answer ? 'failed' : answer.outcomes);
  });

  const route = useOwnRoute();
  const title = intl.formatMessage(result ? messages.summary : messages.title);
  useLayoutEffect(() => route.setOptions({headerTitle: () => <NavigationHeaderTitle title={title} />}), [route, title]);
  useHeaderButton({
    text: intl.formatMessage(messages.send),
    onPress: send,
    disabled: picked.length === 0,
    hidden: isSending || Boolean(result),
    testID: 'invite.send.button',
  });

  if (isSending) {
    return <LoadingView themeColor='centerChannelColor' />;
  }
  if (result === 'failed') {
    return <SendFailure count={invitees.length} onBack={() => setResult(undefined)} onRetry={send} />;
  }
  if (result) {
    return <Summary outcomes={result} onClose={close} />;
  }
  return (
    <>
      <SelectionTeamBar team={team} onClose={close} />
      <KeyboardAwareScrollView
        contentContainerStyle={styles.column}
        keyboardShouldPersistTaps='handled'
        testID='invite.screen.selection'
      >
        <Selection
          text={text}
          onChangeText={setText}
          invitees={picked}
          onChange={setPicked}
          offersEmails={settings.emailInvitationsEnabled}
        />
        {(settings.canInviteGuests || options.inviteAsGuest) && (
          <GuestOptionRows
            options={options}
            onChange={(changed) => setOptions((now) => ({...now, ...changed}))}
            offersMagicLink={settings.allowGuestMagicLink}
          />
        )}
      </KeyboardAwareScrollView>
    </>
  );
}

const styles = StyleSheet.create({
  screen: LIST_COLUMN,
  column: {...PAGE_COLUMN, gap: 16, paddingVertical: 20},
});
