import {useState} from 'react';

import {useObserved} from '@/database/hooks';
import {useServer} from '@/database/server_context';
import {startDetached} from '@/utils/detached';

import {observeSelectedAgentId, resolveSelectedAgent, selectAgent} from './selected_agent';

type Choice = {id: string; is_default?: boolean};

/**
 * The agent of a page, and a function to choose another one. The page begins with the user's last choice, and keeps its
 * agent when the user chooses another one on another device.
 */
export function useChosenAgent<Agent extends Choice>(
  agents: readonly Agent[],
): [agent: Agent | undefined, choose: (agent: Choice) => void] {
  const {serverUrl, database} = useServer();
  const savedId = useObserved(() => observeSelectedAgentId(database), [database]);
  const [chosenId, setChosenId] = useState<string>();
  const agent =
    agents.find(({id}) => id === chosenId) ??
    (savedId === undefined ? undefined : resolveSelectedAgent(agents, savedId));
  if (agent && chosenId === undefined) {
    setChosenId(agent.id);
  }

  function choose({id}: Choice) {
    setChosenId(id);
    startDetached(selectAgent(serverUrl, id), 'Saving the choice of an agent');
  }
  return [agent, choose];
}
