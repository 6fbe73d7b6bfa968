import {useIntl} from 'react-intl';
import {Text} from 'react-native';

import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {Agent} from '@/types/agent';

import {AgentRow} from '../agent_row';
import {SheetHeader} from './sheet_header';

type Props = {
  agents: readonly Agent[];
  selectedId?: string;
  onSelectAgent: (agent: Agent) => void;
  onBack: () => void;
};

export function AgentSelectorPanel({agents, selectedId, onSelectAgent, onBack}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  return (
    <>
      <SheetHeader
        title={intl.formatMessage({id: 'agents.selector.title', defaultMessage: 'Select Agent'})}
        onBack={onBack}
        testID='agents.selector.back'
      />
      {agents.map((agent) => (
        <AgentRow
          key={agent.id}
          agent={agent}
          isSelected={agent.id === selectedId}
          onPress={() => onSelectAgent(agent)}
          testID={`agents.selector.agent.${agent.username}`}
        />
      ))}
      {agents.length === 0 && (
        <Text style={styles.empty}>
          {intl.formatMessage({id: 'agents.selector.no_agents', defaultMessage: 'No agents available'})}
        </Text>
      )}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  empty: {
    ...typography('Body', 200),
    marginVertical: 40,
    textAlign: 'center',
    color: dimmedColor(theme),
  },
}));
