import {useState} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {View} from 'react-native';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {KeyboardRoom} from '@/components/bottom_sheet/keyboard_room';
import {FloatingTextInput} from '@/components/floating_text_input';
import {OptionItem} from '@/components/option_item';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useServerUrl} from '@/database/server_context';
import {openAnswer} from '@/managers/choice';
import {showAlert} from '@/platform/alerts';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import type {ChannelAnalysisOptions} from '@/types/agent';
import {getErrorMessage} from '@/utils/errors';
import {useBackKey} from '@/utils/hooks/use_back_key';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {fetchAgents, useAgents} from '../agent_list';
import {useChosenAgent} from '../use_chosen_agent';
import {AgentSelectorPanel} from './agent_selector_panel';
import {DateRangePicker} from './date_range_picker';
import {rangeOfDays} from './day_range';
import {requestChannelSummary} from './request_channel_summary';

const messages = defineMessages({
  agent: {id: 'agents.channel_summary.selected_agent', defaultMessage: 'Selected Agent'},
  prompt: {id: 'agents.channel_summary.ai_prompt_placeholder', defaultMessage: 'Ask AI about this channel'},
  send: {id: 'agents.channel_summary.send', defaultMessage: 'Ask'},
  custom: {id: 'agents.channel_summary.option.custom', defaultMessage: 'Select date range to summarize'},
  error: {id: 'agents.channel_summary.error_title', defaultMessage: 'Unable to start summary'},
});

const periods: Record<string, {label: MessageDescriptor; options: ChannelAnalysisOptions}> = {
  unreads: {
    label: {id: 'agents.channel_summary.option.unreads', defaultMessage: 'Summarize unreads'},
    options: {unreads_only: true},
  },
  '7d': {
    label: {id: 'agents.channel_summary.option.7d', defaultMessage: 'Summarize last 7 days'},
    options: {days: 7},
  },
  '14d': {
    label: {id: 'agents.channel_summary.option.14d', defaultMessage: 'Summarize last 14 days'},
    options: {days: 14},
  },
};

/** Asks an agent about a channel: what was said in some time, or whatever the user wants to know. */
export function ChannelSummarySheet({channelId}: {channelId: string}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  const agents = useAgents(serverUrl);
  const {isLoading} = useFetchOnOpen(() => fetchAgents(serverUrl));
  const [agent, chooseAgent] = useChosenAgent(agents);
  const [prompt, setPrompt] = useState('');
  const [view, setView] = useState<'main' | 'agents' | 'days'>('main');
  const question = prompt.trim();

  const [ask, isAsking] = useOneAtATime(async (options: ChannelAnalysisOptions) => {
    if (!agent) {
      return;
    }
    setView('main');
    const asked = {...options, ...(question && {prompt: question})};
    const result = await openAnswer(
      () => requestChannelSummary(serverUrl, channelId, agent.username, asked),
      (answer) => switchToChannelById(serverUrl, answer.channelId),
    );
    if ('error' in result) {
      showAlert(intl.formatMessage(messages.error), getErrorMessage(result.error, intl));
    }
  });

  const back = () => setView('main');
  useBackKey(() => back(), view !== 'main');
  const main = (
    <>
      <OptionItem
        type='arrow'
        label={intl.formatMessage(messages.agent)}
        info={agent && (agent.displayName || agent.username)}
        disabled={isAsking || (isLoading && !agent)}
        action={() => setView('agents')}
        testID='agents.channel_summary.agent_selector'
      />
      <View style={styles.prompt}>
        <FloatingTextInput
          label={intl.formatMessage(messages.prompt)}
          value={prompt}
          onChangeText={setPrompt}
          editable={!isAsking}
          returnKeyType='send'
          onSubmitEditing={() => question && ask({})}
          endAdornment={
            <TouchFeedback
              onPress={() => ask({})}
              disabled={!question || isAsking}
              style={[styles.send, !question && styles.idle]}
              accessibilityLabel={intl.formatMessage(messages.send)}
              testID='agents.channel_summary.prompt_submit'
            >
              <VimbraIcon name='send' size={18} color={theme.buttonColor} />
            </TouchFeedback>
          }
          testID='agents.channel_summary.prompt_input'
        />
      </View>
      {Object.entries(periods).map(([id, {label, options}]) => (
        <OptionItem
          key={id}
          type='default'
          label={intl.formatMessage(label)}
          action={() => ask(options)}
          testID={`agents.channel_summary.option.${id}`}
        />
      ))}
      <OptionItem
        type='arrow'
        label={intl.formatMessage(messages.custom)}
        action={() => setView('days')}
        testID='agents.channel_summary.option.custom'
      />
      <KeyboardRoom />
    </>
  );
  return (
    <>
      {view === 'main' && main}
      {view === 'agents' && (
        <AgentSelectorPanel
          agents={agents}
          selectedId={agent?.id}
          onSelectAgent={(chosen) => {
            chooseAgent(chosen);
            back();
          }}
          onBack={back}
        />
      )}
      {view === 'days' && <DateRangePicker onSubmit={(first, last) => ask(rangeOfDays(first, last))} onCancel={back} />}
      {isAsking && <Loading size='large' containerStyle={styles.cover} />}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  prompt: {marginTop: 8, marginBottom: 12},
  send: {
    width: 44,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    marginRight: -8,
    borderRadius: 4,
    backgroundColor: theme.buttonBg,
  },
  idle: {backgroundColor: changeOpacity(theme.buttonBg, 0.5)},
  cover: {
    position: 'absolute',
    inset: 0,
    justifyContent: 'center',
    backgroundColor: changeOpacity(theme.centerChannelBg, 0.7),
  },
}));
