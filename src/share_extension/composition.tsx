import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import {FloatingTextInput} from '@/components/floating_text_input';
import {NavigationButton} from '@/components/header/navigation_button';
import {OptionItem} from '@/components/option_item';
import {PAGE_COLUMN} from '@/constants/view';
import {getServerCredentials} from '@/database/credentials';
import {useObservedAll} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeCurrentChannelId, observeCurrentUserId} from '@/database/queries/system';
import {observeTeam, queryJoinedTeams} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {ServerContext} from '@/database/server_context';
import {showAlert} from '@/platform/alerts';
import {device} from '@/platform/device';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {shareEntry} from '@/platform/share_entry';
import {useTheme} from '@/theme/provider';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {Attachments} from './attachments';
import {ChannelPicker} from './channel_picker';
import {messageOf, type SharedContent, sharedTextOf} from './content';
import {ErrorLabel} from './error_label';
import {leaveShare} from './leave';
import {fileProblem, observeLimits} from './limits';
import {LinkPreview} from './link_preview';
import {SharePage} from './page';
import {ServerPicker} from './server_picker';
import type {Target} from './targets';

const messages = defineMessages({
  channel: {id: 'share_extension.channel_label', defaultMessage: 'Channel'},
  chooseChannel: {id: 'share_extension.channels_screen.title', defaultMessage: 'Select channel'},
  message: {id: 'share_extension.message', defaultMessage: 'Enter a message (optional)'},
  noChannel: {
    id: 'share_extension.channel_error',
    defaultMessage:
      'You are not a member of a team on the selected server. Select another server or open Tavrinelle to join a team.',
  },
  send: {id: 'share_extension.send', defaultMessage: 'Send'},
  server: {id: 'share_extension.server_label', defaultMessage: 'Server'},
  signedOut: {
    id: 'extension.no_servers.description',
    defaultMessage: "To share content, you'll need to be logged in to a Tavrinelle server.",
  },
  tooLong: {id: 'mobile.message_length.message_split_left', defaultMessage: 'Message exceeds the character limit'},
});

type Place = {serverUrl: string; channelId?: string};

/** Where the share goes, and what is said with it. */
export function Composition({content: shared, targets}: {content: SharedContent; targets: Target[]}) {
  const [content, setContent] = useState(shared);
  const [page, setPage] = useState<'form' | 'servers' | 'channels'>('form');
  const [place, setPlace] = useState<Place>();
  const openTargets = targets.filter(({isClosed}) => !isClosed);
  const target = openTargets.find(({serverUrl}) => serverUrl === place?.serverUrl) ?? openTargets[0];

  function choose(chosen: Place) {
    setPlace(chosen);
    setPage('form');
  }

  const toForm = () => setPage('form');
  return (
    <ServerContext value={target}>
      {page === 'servers' && (
        <ServerPicker
          targets={targets}
          onBack={toForm}
          onChoose={(serverUrl) => (serverUrl === target.serverUrl ? toForm() : choose({serverUrl}))}
        />
      )}
      {page === 'channels' && (
        <ChannelPicker onBack={toForm} onChoose={(channelId) => choose({serverUrl: target.serverUrl, channelId})} />
      )}
      {page === 'form' && (
        <Form
          content={content}
          onChange={(changes) => setContent({...content, ...changes})}
          target={target}
          chosenChannelId={place?.serverUrl === target.serverUrl ? place.channelId : undefined}
          onPressServer={() => setPage('servers')}
          onPressChannel={() => setPage('channels')}
        />
      )}
    </ServerContext>
  );
}

type FormProps = {
  content: SharedContent;
  onChange: (changes: Partial<SharedContent>) => void;
  target: Target;
  /** Without it, the channel that is open on the server. */
  chosenChannelId?: string;
  onPressServer: () => void;
  onPressChannel: () => void;
};

function Form({content, onChange, target, chosenChannelId, onPressServer, onPressChannel}: FormProps) {
  const intl = useIntl();
  const theme = useTheme();
  const {serverUrl, database, hasChannels} = target;
  const stored = useObservedAll(
    () => ({
      userId: observeCurrentUserId(database),
      channel: (chosenChannelId ? of(chosenChannelId) : observeCurrentChannelId(database)).pipe(
        switchMap((channelId) => observeNamedChannel(database, channelId)),
      ),
      limits: observeLimits(database),
    }),
    [database, chosenChannelId],
  );
  const {channel, limits, userId} = stored ?? {};

  const {text, link, files} = content;
  const message = messageOf(content);
  const problem = limits && fileProblem(intl, files, limits);
  const isTooLong = Boolean(limits && message.length > limits.maxMessageLength);
  const isEmpty = message.trim() === '' && files.length === 0;
  const isReady = Boolean(hasChannels && channel && userId && !problem && !isTooLong && !isEmpty);

  const [send] = useOneAtATime(async () => {
    const credentials = await getServerCredentials(serverUrl);
    if (!credentials) {
      showAlert('', intl.formatMessage(messages.signedOut));
    } else if (channel && userId) {
      const {token, preauthSecret} = credentials;
      await leaveShare({serverUrl, token, channelId: channel.id, files, message, userId, preauthSecret});
    }
  });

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
        {files.length > 0 && limits && (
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
            info={target.displayName || serverUrl}
            longInfo
            action={onPressServer}
            testID='share_extension.server.option'
          />
          {hasChannels ? (
            <OptionItem
              type='arrow'
              label={intl.formatMessage(messages.channel)}
              info={channel?.name ?? (stored && intl.formatMessage(messages.chooseChannel))}
              longInfo
              action={onPressChannel}
              testID='share_extension.channel.option'
            />
          ) : (
            <ErrorLabel text={intl.formatMessage(messages.noChannel)} />
          )}
        </View>
        <FloatingTextInput
          theme={theme}
          label={intl.formatMessage(messages.message)}
          value={text}
          onChangeText={(changed) => {
            onChange({text: changed});
            shareEntry.keepText(sharedTextOf({text: changed, link}));
          }}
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

/** With its team, where the user is in several. */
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
