import {useRef} from 'react';

import type {BottomSheetRef} from '@/components/bottom_sheet/bottom_sheet';
import {FittedSheet} from '@/components/bottom_sheet/fitted_sheet';
import {OptionItem} from '@/components/option_item';
import {Screens} from '@/constants/screens';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import type {Agent} from '@/types/agent';

/** Hands the chosen agent to the sheet beneath it. */
export function AgentSelector({agents, selectedAgentId}: PropsOf<typeof Screens.AGENTS_SELECTOR>) {
  const sheet = useRef<BottomSheetRef>(null);
  const onSelectAgent = useCallbackScreen(Screens.AGENTS_SELECTOR);
  const choose = (agent: Agent) => {
    onSelectAgent?.(agent);
    sheet.current?.close();
  };
  return (
    <FittedSheet ref={sheet} screen={Screens.AGENTS_SELECTOR} testID='ai_agent_selector'>
      {agents.map((agent) => (
        <OptionItem
          key={agent.id}
          type='radio'
          label={agent.displayName}
          description={`@${agent.username} • ${agent.service_type}`}
          descriptionNumberOfLines={1}
          selected={agent.id === selectedAgentId}
          action={() => choose(agent)}
          testID={`ai_agent_selector.agent.${agent.id}`}
        />
      ))}
    </FittedSheet>
  );
}
