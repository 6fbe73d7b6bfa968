import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import {FloatingTextInput} from '@/components/floating_text_input';
import {NavigationButton} from '@/components/header/navigation_button';
import {OptionItem} from '@/components/option_item';
import {LoadingView} from '@/components/states/loading';
import {PAGE_COLUMN} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeTeam, queryJoinedTeams} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {ServerContext} from '@/database/server_context';
import {showAlert} from '@/platform/alerts';
import {device} from '@/platform/device';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {isStorageFull} from '@/utils/database_errors';
import {getErrorMessage} from '@/utils/errors';
import {useIsMounted} from '@/utils/hooks/use_is_mounted';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {Attachments} from './attachments';
import {ChannelPicker} from './channel_picker';
import {messageOf} from './content';
import {ErrorLabel} from './error_label';
import {fileProblem, observeLimits} from './limits';
import {LinkPreview} from './link_preview';
import {leaveShare, type OpenShare} from './open_share';
import {SharePage} from './page';
import {sendShare} from './send_share';
import {ServerPicker} from './server_picker';
import {openPlaceOn, type SharePlace, type Target} from './targets';

const messages = defineMessages({
  channel: {id: 'share_extension.channel_label', defaultMessage: 'Channel'},
  chooseChannel: {id: 'share_extension.channels_screen.title', defaultMessage: 'Select channel'},
  chooseServer: {id: 'share_extension.servers_screen.title', defaultMessage: 'Select server'},
  failed: {id: 'share_extension.post_failed', defaultMessage: 'What you shared could not be posted'},
  message: {id: 'share_extension.message', defaultMessage: 'Enter a message (optional)'},
  noChannel: {
    id: 'share_extension.channel_error',
    defaultMessage:
      'You are not a member of a team on the selected server. Select another server or open Tavrinelle to join a team.',
  },
  send: {id: 'share_extension.send', defaultMessage: 'Send'},
  server: {id: 'share_extension.server_label', defaultMessage: 'Server'},
  tooLong: {id: 'mobile.message_length.message_split_left', defaultMessage: 'Message exceeds the character limit'},
});

export type ShareProps = {share: OpenShare; onChange: (changes: Partial<OpenShare>) => void};

/** Where the share goes, and what is said with it. */
export function Composition({share, onChange, targets}: ShareProps & {targets: Target[]}) {
  const [page, setPage] = useState<'form' | 'servers' | 'channels'>('form');
  const target = targets.find(({isClosed, serverUrl}) => !isClosed && serverUrl === share.place?.serverUrl);
  const toForm = () => setPage('form');

  function choose(place: SharePlace) {
    onChange({place});
    toForm();
  }
  function chooseServer(serverUrl: string) {
    const chosen = targets.find((each) => each.serverUrl === serverUrl);
    return chosen && chosen !== target ? choose(openPlaceOn(chosen)) : toForm();
  }

  return (
    <ServerContext value={target}>
      {page === 'servers' && <ServerPicker targets={targets} onBack={toForm} onChoose={chooseServer} />}
      {page === 'channels' && target && (
        <ChannelPicker onBack={toForm} onChoose={(channelId) => choose({serverUrl: target.serverUrl, channelId})} />
      )}
      {(page === 'form' || (page === 'channels' && !target)) && (
        <Form
          share={share}
          onChange={onChange}
          target={target}
          onPressServer={() => setPage('servers')}
          onPressChannel={() => setPage('channels')}
        />
      )}
    </ServerContext>
  );
}

type FormProps = ShareProps & {
  /** Missing once the user has been signed out of the chosen server. */
  target?: Target;
  onPressServer: () => void;
  onPressChannel: () => void;
};

function Form({share, onChange, target, onPressServer, onPressChannel}: FormProps) {
  const intl = useIntl();
  const {text, link, files, place} = share;
  const database = target?.database;
  const channelId = place?.channelId;
  const stored = useObserved(() => observeStored(database, channelId), [database, channelId]);
  const {channel, limits} = stored ?? {};

  const message = messageOf(share);
  const problem = limits && fileProblem(intl, files, limits);
  const isTooLong = Boolean(limits && message.length > limits.maxMessageLength);
  const isEmpty = message.trim() === '' && files.length === 0;
  const isReady = Boolean(target?.hasChannels && channel && !problem && !isTooLong && !isEmpty);

  const isOpen = useIsMounted();
  const [send, isSending] = useOneAtATime(async () => {
    if (!target || !channel) {
      return;
    }
    const sent = await sendShare({serverUrl: target.serverUrl, channelId: channel.id}, message, files);
    if ('error' in sent) {
      showAlert(
        '',
        isStorageFull(sent.error) ? getErrorMessage(sent.error, intl) : intl.formatMessage(messages.failed),
      );
    } else if (isOpen.current) {
      // While large files were being copied, a further share may have taken the place of this one.
      await leaveShare(sent.sending);
    }
  });
  if (isSending) {
    return (
      <SharePage>
        <LoadingView />
      </SharePage>
    );
  }

  return (
    <SharePage
      button={
        <NavigationButton
          iconName='send'
          iconSize={24}
          disabled={!isReady}
          onPress={send}
          accessibilityLabel={intl.formatMessage(messages.send)}
          testID='share_extension.send.button'
        />
      }
    >
      <KeyboardAwareScrollView
        keyboardDismissMode='on-drag'
        keyboardShouldPersistTaps='handled'
        contentContainerStyle={styles.column}
      >
        {link !== '' && <LinkPreview url={link} />}
        {files.length > 0 && (
          <Attachments
            files={files}
            limits={limits}
            problem={problem}
            onRemove={(removed) => onChange({files: files.filter((file) => file !== removed)})}
          />
        )}
        <View>
          <OptionItem
            type='arrow'
            label={intl.formatMessage(messages.server)}
            info={target ? target.displayName || target.serverUrl : intl.formatMessage(messages.chooseServer)}
            longInfo
            action={onPressServer}
            testID='share_extension.server.option'
          />
          {target?.hasChannels && (
            <OptionItem
              type='arrow'
              label={intl.formatMessage(messages.channel)}
              info={channel?.name ?? (stored && intl.formatMessage(messages.chooseChannel))}
              longInfo
              action={onPressChannel}
              testID='share_extension.channel.option'
            />
          )}
          {target && !target.hasChannels && <ErrorLabel text={intl.formatMessage(messages.noChannel)} />}
        </View>
        <FloatingTextInput
          label={intl.formatMessage(messages.message)}
          value={text}
          onChangeText={(changed) => onChange({text: changed})}
          error={
            isTooLong ? `${intl.formatMessage(messages.tooLong)} (${message.length} / ${limits?.maxMessageLength})` : ''
          }
          multiline
          multilineInputHeight={154}
          autoFocus={device.hasMouse()}
          testID='share_extension.message.input'
        />
      </KeyboardAwareScrollView>
    </SharePage>
  );
}

function observeStored(database: Database | undefined, channelId = '') {
  return database
    ? combineLatest({channel: observeNamedChannel(database, channelId), limits: observeLimits(database)})
    : of(undefined);
}

/** The channel's name, with that of its team if the user is in several. */
function observeNamedChannel(
  database: Database,
  channelId: string,
): Observable<{id: string; name: string} | undefined> {
  return combineLatest([observeChannel(database, channelId), queryJoinedTeams(database).observe()]).pipe(
    switchMap(([channel, teams]) => {
      const team$ = channel?.teamId && teams.length > 1 ? observeTeam(database, channel.teamId) : of(undefined);
      return team$.pipe(
        map((team) => channel && [channel.displayName, team && `(${team.displayName})`].filter(Boolean).join(' ')),
      );
    }),
    distinctUntilChanged(),
    map((name) => (name === undefined ? undefined : {id: channelId, name})),
  );
}

const styles = StyleSheet.create({column: {...PAGE_COLUMN, gap: 12, paddingVertical: 20}});
