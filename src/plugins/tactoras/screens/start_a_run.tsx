import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {FloatingSelector} from '@/components/forms/floating_selector';
import {OptionItem} from '@/components/option_item';
import {Screens} from '@/constants/screens';
import {DATA_SOURCE_CHANNELS} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';

import {RunForm} from './run_form';

const messages = defineMessages({
  description: {id: 'tactoras.start_run.run_description_label', defaultMessage: 'Description'},
  existing: {id: 'tactoras.start_run.link_existing_channel', defaultMessage: 'Link to an existing channel'},
  channel: {id: 'tactoras.start_run.channel_label', defaultMessage: 'Channel'},
  create: {id: 'tactoras.start_run.create_new_channel', defaultMessage: 'Create a new channel'},
  public: {id: 'tactoras.start_run.create_new_channel.public_channel', defaultMessage: 'Public channel'},
  private: {id: 'tactoras.start_run.create_new_channel.private_channel', defaultMessage: 'Private channel'},
});

/** Starts a run from a template, in a channel of the team or in one of its own. */
export function StartARun({tactora, channelId: firstChannelId}: PropsOf<typeof Screens.TACTORAS_START_A_RUN>) {
  const intl = useIntl();
  const {database} = useServer();
  const teamId = useObserved(() => observeCurrentTeamId(database), [database]) ?? '';
  const onCreated = useCallbackScreen(Screens.TACTORAS_START_A_RUN);
  const [texts, setTexts] = useState({
    name: (tactora.channel_mode === 'create_new_channel' && tactora.channel_name_template) || '',
    description: (tactora.run_summary_template_enabled && tactora.run_summary_template) || '',
  });
  const [channelId, setChannelId] = useState(firstChannelId);
  const [getsChannel, setGetsChannel] = useState(false);
  const [isPublic, setIsPublic] = useState(false);
  return (
    <RunForm
      screen={Screens.TACTORAS_START_A_RUN}
      run={{tactoraId: tactora.id, teamId, channelId, ...texts, createPublicRun: getsChannel ? isPublic : undefined}}
      onChange={(change) => setTexts((before) => ({...before, ...change}))}
      descriptionLabel={messages.description}
      isReady={getsChannel || Boolean(channelId)}
      onCreated={(run) => onCreated?.(run)}
    >
      <View role='radiogroup'>
        <OptionItem
          type='radio'
          label={intl.formatMessage(messages.existing)}
          selected={!getsChannel}
          action={() => setGetsChannel(false)}
          testID='tactoras.start_run.existing_channel'
        />
        {!getsChannel && (
          <View style={[styles.indented, styles.field]}>
            <FloatingSelector
              label={intl.formatMessage(messages.channel)}
              dataSource={DATA_SOURCE_CHANNELS}
              selected={channelId}
              onSelected={(option) => !Array.isArray(option) && setChannelId(option.value)}
              testID='tactoras.start_run.channel'
            />
          </View>
        )}
        <OptionItem
          type='radio'
          label={intl.formatMessage(messages.create)}
          selected={getsChannel}
          action={() => setGetsChannel(true)}
          testID='tactoras.start_run.new_channel'
        />
        {getsChannel && (
          <View role='radiogroup' style={styles.indented}>
            <OptionItem
              type='radio'
              label={intl.formatMessage(messages.public)}
              selected={isPublic}
              action={() => setIsPublic(true)}
              testID='tactoras.start_run.public_channel'
            />
            <OptionItem
              type='radio'
              label={intl.formatMessage(messages.private)}
              selected={!isPublic}
              action={() => setIsPublic(false)}
              testID='tactoras.start_run.private_channel'
            />
          </View>
        )}
      </View>
    </RunForm>
  );
}

const styles = StyleSheet.create({indented: {paddingLeft: 32}, field: {paddingVertical: 8}});
