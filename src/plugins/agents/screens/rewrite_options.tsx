import {useEffect, useRef, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {TextInput, View} from 'react-native';

import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {KeyboardRoom} from '@/components/bottom_sheet/keyboard_room';
import {OptionItem} from '@/components/option_item';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {setCallback, useCallbackScreen} from '@/managers/navigation/callbacks';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import {keyboard} from '@/platform/keyboard';
import {changeOpacity, dimmedColor, getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {useAgents} from '../agent_list';
import {useChosenAgent} from '../use_chosen_agent';

const messages = defineMessages({
  agent: {id: 'ai_rewrite.selected_agent', defaultMessage: 'Selected Agent'},
  noAgent: {id: 'ai_rewrite.no_agent_selected', defaultMessage: 'None'},
  create: {id: 'ai_rewrite.generate_prompt', defaultMessage: 'Ask agents to create a message'},
  edit: {id: 'ai_rewrite.custom_prompt', defaultMessage: 'Ask AI to edit message...'},
});

const ACTIONS = [
  {action: 'shorten', icon: 'text-short', label: {id: 'ai_rewrite.shorten', defaultMessage: 'Shorten'}},
  {action: 'elaborate', icon: 'text-long', label: {id: 'ai_rewrite.elaborate', defaultMessage: 'Elaborate'}},
  {
    action: 'improve_writing',
    icon: 'auto-fix',
    label: {id: 'ai_rewrite.improve_writing', defaultMessage: 'Improve writing'},
  },
  {
    action: 'fix_spelling',
    icon: 'spellcheck',
    label: {id: 'ai_rewrite.fix_spelling', defaultMessage: 'Fix spelling and grammar'},
  },
  {action: 'simplify', icon: 'creation-outline', label: {id: 'ai_rewrite.simplify', defaultMessage: 'Simplify'}},
  {action: 'summarize', icon: 'ai-summarize', label: {id: 'ai_rewrite.summarize', defaultMessage: 'Summarize'}},
] as const;

/** Waits until the sheet has risen. Otherwise the browser would scroll the sheet to show the focused field. */
const FOCUS_AFTER_MS = 300;

/** Asks how an agent should rewrite the text in a field, or what it should write into an empty one. */
export function RewriteOptions({originalMessage = ''}: Partial<PropsOf<typeof Screens.AGENTS_REWRITE_OPTIONS>>) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const startRewriting = useCallbackScreen(Screens.AGENTS_REWRITE_OPTIONS);
  const agents = useAgents(serverUrl);
  const [agent, chooseAgent] = useChosenAgent(agents);
  const isCreating = !originalMessage.trim();
  const canChoose = agents.length > 1;

  // Starts only after the sheet has closed, so that an alert appears over the composer.
  const [rewrite] = useOneAtATime(async (action: string, customPrompt?: string) => {
    await keyboard.dismiss();
    await dismissBottomSheet();
    startRewriting?.({message: isCreating ? '' : originalMessage, action, customPrompt, agentId: agent?.id});
  });

  function openSelector() {
    setCallback(Screens.AGENTS_SELECTOR, chooseAgent);
    navigateToScreen(Screens.AGENTS_SELECTOR, {agents, selectedAgentId: agent?.id ?? ''});
  }

  return (
    <FittedSheet
      screen={Screens.AGENTS_REWRITE_OPTIONS}
      name={intl.formatMessage({id: 'post_draft.rewrite', defaultMessage: 'Rewrite with AI'})}
      testID='ai_rewrite_options'
    >
      {canChoose && (
        <OptionItem
          type='arrow'
          label={intl.formatMessage(messages.agent)}
          info={agent?.displayName || intl.formatMessage(messages.noAgent)}
          action={openSelector}
          testID='ai_rewrite.select_agent'
        />
      )}
      <PromptField isCreating={isCreating} onSubmit={(prompt) => rewrite('custom', prompt)} />
      {!isCreating &&
        ACTIONS.map(({action, icon, label}) => (
          <OptionItem
            key={action}
            type='default'
            icon={icon}
            label={intl.formatMessage(label)}
            action={() => rewrite(action)}
            testID={`ai_rewrite.option.${action}`}
          />
        ))}
      <KeyboardRoom />
    </FittedSheet>
  );
}

function PromptField({isCreating, onSubmit}: {isCreating: boolean; onSubmit: (prompt: string) => void}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const field = useRef<TextInput>(null);
  const [prompt, setPrompt] = useState('');
  const [isFocused, setIsFocused] = useState(false);
  const placeholder = useIntl().formatMessage(isCreating ? messages.create : messages.edit);

  useEffect(() => {
    const timer = isCreating ? setTimeout(() => field.current?.focus(), FOCUS_AFTER_MS) : undefined;
    return () => clearTimeout(timer);
  }, [isCreating]);

  return (
    <View style={[styles.box, isFocused && styles.focused]}>
      <VimbraIcon name='creation-outline' size={20} style={styles.icon} />
      <TextInput
        ref={field}
        value={prompt}
        onChangeText={setPrompt}
        onFocus={() => setIsFocused(true)}
        onBlur={() => setIsFocused(false)}
        onSubmitEditing={() => prompt.trim() && onSubmit(prompt)}
        returnKeyType='send'
        autoCapitalize='none'
        aria-label={placeholder}
        placeholder={placeholder}
        placeholderTextColor={dimmedColor(theme)}
        keyboardAppearance={getKeyboardAppearanceFromTheme(theme)}
        underlineColorAndroid='transparent'
        style={styles.field}
        testID='ai_rewrite.prompt'
      />
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  box: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginBottom: 12,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.6),
  },
  focused: {borderColor: theme.buttonBg},
  icon: {color: dimmedColor(theme)},
  field: {
    ...typography('Body', 200),
    lineHeight: undefined,
    flex: 1,
    minWidth: 0,
    padding: 0,
    // The box around the field shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
    color: theme.centerChannelColor,
  },
}));
