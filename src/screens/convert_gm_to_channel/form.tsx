import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {convertGroupMessageToPrivateChannel} from '@/actions/remote/direct_channel';
import {Button} from '@/components/button';
import {FloatingTextInput} from '@/components/floating_text_input';
import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionItem} from '@/components/option_item';
import {ErrorTextComponent} from '@/components/states/error_text';
import {MAX_CHANNEL_NAME_LENGTH} from '@/constants/channel';
import {Screens} from '@/constants/screens';
import {ServerErrors} from '@/constants/server_errors';
import {useServerUrl} from '@/database/server_context';
import {openAnswer} from '@/managers/choice';
import {useFormRequest} from '@/managers/navigation/back';
import {setCallback} from '@/managers/navigation/callbacks';
import {navigateToChannelInfoScreen} from '@/managers/navigation/navigate';
import type {RawTeam} from '@/types/team';
import type {RawUser} from '@/types/user';
import {getServerError, isServerError} from '@/utils/errors';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {displayUsername} from '@/utils/user';

import {MessageBox} from './message_box';

const messages = defineMessages({
  warning: {
    id: 'channel_info.convert_gm_to_channel.warning.header',
    defaultMessage: 'Conversation history will be visible to any channel members',
  },
  yourself: {id: 'channel_info.convert_gm_to_channel.warning.body.yourself', defaultMessage: 'yourself'},
  team: {id: 'channel_into.convert_gm_to_channel.team_selector.label', defaultMessage: 'Team'},
  name: {id: 'channel_modal.name', defaultMessage: 'Name'},
  convert: {id: 'channel_info.convert_gm_to_channel.button_text', defaultMessage: 'Convert to Private Channel'},
  converting: {id: 'channel_info.convert_gm_to_channel.button_text_converting', defaultMessage: 'Converting...'},
  failed: {
    id: 'channel_info.convert_gm_to_channel.conversion_error',
    defaultMessage: 'Something went wrong. Failed to convert Group Message to Private Channel.',
  },
});

type Props = {channelId: string; commonTeams: RawTeam[]; others: RawUser[]};

export function ConvertGMToChannelForm({channelId, commonTeams, others}: Props) {
  const {formatMessage, formatList, locale} = useIntl();
  const serverUrl = useServerUrl();
  const [team, setTeam] = useState(commonTeams[0]);
  const [name, setName] = useState('');
  const [errors, setErrors] = useState<{name?: string; form?: string}>({});
  const memberNames =
    formatList(others.map((user) => displayUsername(user, locale))) || formatMessage(messages.yourself);
  const warning = formatMessage(
    {
      id: 'channel_info.convert_gm_to_channel.warning.bodyXXXX',
      defaultMessage:
        'You are about to convert the Group Message with {memberNames} to a Channel. This cannot be undone.',
    },
    {memberNames},
  );

  const ask = useFormRequest();
  const [convert, isConverting] = useOneAtATime(async () => {
    setErrors({});
    const result = await openAnswer(
      () => ask(() => convertGroupMessageToPrivateChannel(serverUrl, channelId, team.id, name)),
      ({updatedChannel}) => switchToChannelById(serverUrl, updatedChannel.id, {teamId: team.id}),
    );
    if ('error' in result) {
      const text = (isServerError(result.error) && result.error.message) || formatMessage(messages.failed);
      setErrors(getServerError(result.error) === ServerErrors.DUPLICATE_CHANNEL_NAME ? {name: text} : {form: text});
    }
  });

  return (
    <>
      <MessageBox header={formatMessage(messages.warning)} body={warning} />
      {commonTeams.length > 1 && <TeamSelector teams={commonTeams} selected={team} onSelect={setTeam} />}
      <FloatingTextInput
        label={formatMessage(messages.name)}
        maxLength={MAX_CHANNEL_NAME_LENGTH}
        value={name}
        onChangeText={setName}
        editable={!isConverting}
        error={errors.name}
        disableFullscreenUI
        testID='convert_gm_to_channel.name.input'
      />
      <Button
        size='lg'
        isDestructive
        text={formatMessage(isConverting ? messages.converting : messages.convert)}
        showLoader={isConverting}
        disabled={isConverting || !name.trim()}
        onPress={convert}
        testID='convert_gm_to_channel.convert.button'
      />
      {errors.form && <ErrorTextComponent error={errors.form} />}
    </>
  );
}

type SelectorProps = {teams: RawTeam[]; selected: RawTeam; onSelect: (team: RawTeam) => void};

function TeamSelector({teams, selected, onSelect}: SelectorProps) {
  const open = () => {
    setCallback(Screens.TEAM_SELECTOR_LIST, (teamId) => onSelect(teams.find(({id}) => id === teamId) ?? selected));
    navigateToChannelInfoScreen(Screens.TEAM_SELECTOR_LIST, {teams});
  };
  return (
    <View>
      <MenuDivider marginTop={0} marginBottom={0} />
      <OptionItem
        type='arrow'
        label={useIntl().formatMessage(messages.team)}
        info={selected.display_name}
        longInfo
        action={() => open()}
        testID='convert_gm_to_channel.team.option'
      />
      <MenuDivider marginTop={0} marginBottom={0} />
    </View>
  );
}
