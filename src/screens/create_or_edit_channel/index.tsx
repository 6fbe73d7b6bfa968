import {useState} from 'react';
import {useIntl} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {channelTexts, createChannel, saveChannelTexts} from '@/actions/remote/channel_change';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {BusyScreen} from '@/components/states/busy_screen';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannel, observeChannelInfo} from '@/database/queries/channel';
import {observeCanCreatePrivateChannels, observeCanCreatePublicChannels} from '@/database/queries/team_rights';
import {useServer, useServerUrl} from '@/database/server_context';
import {openAnswer} from '@/managers/choice';
import {useClose, useFormRequest} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {keyboard} from '@/platform/keyboard';
import {isDMorGM, validateDisplayName} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {type ChannelFields, ChannelInfoForm} from './form';

export function CreateOrEditChannel({
  channelId = '',
  headerOnly = false,
}: PropsOf<typeof Screens.CREATE_OR_EDIT_CHANNEL>) {
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      channel: observeChannel(database, channelId),
      info: observeChannelInfo(database, channelId),
      canCreatePublic: observeCanCreatePublicChannels(database),
      canCreatePrivate: observeCanCreatePrivateChannels(database),
    }),
    [database, channelId],
  );
  if (!facts || (channelId && !facts.channel)) {
    return null;
  }
  const {channel, info, canCreatePublic, canCreatePrivate} = facts;
  return (
    <ChannelEditor
      channel={channel}
      stored={{
        displayName: channel?.displayName ?? '',
        purpose: info?.purpose ?? '',
        header: info?.header ?? '',
        isPrivate: canCreatePrivate && !canCreatePublic,
      }}
      headerOnly={headerOnly || Boolean(channel && isDMorGM(channel))}
      offersPrivate={!channel && canCreatePrivate}
    />
  );
}

type EditorProps = {channel?: ChannelModel; stored: ChannelFields; headerOnly: boolean; offersPrivate: boolean};

function ChannelEditor({channel, stored: inDatabase, ...form}: EditorProps) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const stored = {...inDatabase, ...channelTexts.useLatest(serverUrl, channel?.id ?? '', {})};
  const [edits, setEdits] = useState<Partial<ChannelFields>>({});
  const [error, setError] = useState<unknown>();
  const fields = {...stored, ...edits, isPrivate: stored.isPrivate || Boolean(edits.isPrivate)};
  const isChanged = (['displayName', 'purpose', 'header'] as const).some((name) => fields[name] !== stored[name]);

  const close = useClose();
  const ask = useFormRequest();
  const [submit, isSaving] = useOneAtATime(async () => {
    startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
    const complaint = form.headerOnly ? '' : validateDisplayName(intl, fields.displayName.trim()).error;
    const result = complaint
      ? {error: complaint}
      : await (channel ? ask(() => saveChannelTexts(serverUrl, channel.id, edits)) : create(serverUrl, fields, ask));
    setError('error' in result ? result.error : undefined);
    if (channel && !('error' in result)) {
      await close();
    }
  });
  useHeaderButton({
    text: channel
      ? intl.formatMessage({id: 'mobile.edit_channel', defaultMessage: 'Save'})
      : intl.formatMessage({id: 'mobile.create_channel', defaultMessage: 'Create'}),
    onPress: submit,
    disabled: isSaving || !isChanged || !(form.headerOnly || fields.displayName),
    testID: `create_or_edit_channel.${channel ? 'save' : 'create'}.button`,
  });

  return (
    <BusyScreen isBusy={isSaving} testID='create_or_edit_channel.screen'>
      <ChannelInfoForm
        {...form}
        channelId={channel?.id}
        fields={fields}
        error={error}
        onChange={(change) => setEdits((earlier) => ({...earlier, ...change}))}
      />
    </BusyScreen>
  );
}

function create(
  serverUrl: string,
  {displayName, purpose, header, isPrivate}: ChannelFields,
  ask: ReturnType<typeof useFormRequest>,
): Promise<ActionResult> {
  const type = isPrivate ? General.PRIVATE_CHANNEL : General.OPEN_CHANNEL;
  return openAnswer(
    () => ask(() => createChannel(serverUrl, displayName.trim(), purpose, header, type)),
    ({channel}) => switchToChannelById(serverUrl, channel.id, {teamId: channel.team_id}),
  );
}
