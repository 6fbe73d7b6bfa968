import {BottomSheetFlatList} from '@gorhom/bottom-sheet';
import {useRef} from 'react';
import {useWindowDimensions} from 'react-native';

import {BottomSheet, type BottomSheetRef} from '@/components/bottom_sheet/bottom_sheet';
import {sheetHeight, useSheetBottomRoom, WIDE_LIST} from '@/components/bottom_sheet/sizes';
import {OptionItem} from '@/components/option_item';
import {Screens} from '@/constants/screens';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import type {Agent} from '@/types/agent';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

const ROW_HEIGHT = 64;
const HIGHEST_SHARE = 0.8;

/** Hands the chosen agent to the sheet beneath it. */
export function AgentSelector({agents, selectedAgentId}: PropsOf<typeof Screens.AGENTS_SELECTOR>) {
  const sheet = useRef<BottomSheetRef>(null);
  const onSelectAgent = useCallbackScreen(Screens.AGENTS_SELECTOR);
  const windowHeight = useWindowDimensions().height;
  const choose = usePreventDoubleTap((agent: Agent) => {
    onSelectAgent?.(agent);
    sheet.current?.close();
  });
  const height = sheetHeight({rows: agents.length, rowHeight: ROW_HEIGHT, extra: useSheetBottomRoom()});
  return (
    <BottomSheet
      ref={sheet}
      screen={Screens.AGENTS_SELECTOR}
      snapPoints={[1, Math.min(height, windowHeight * HIGHEST_SHARE)]}
      renderContent={() => (
        <BottomSheetFlatList
          {...WIDE_LIST}
          data={agents}
          keyExtractor={({id}: Agent) => id}
          renderItem={({item}: {item: Agent}) => (
            <OptionItem
              type='radio'
              label={item.displayName}
              description={`@${item.username} • ${item.service_type}`}
              descriptionNumberOfLines={1}
              selected={item.id === selectedAgentId}
              action={() => choose(item)}
              testID={`ai_agent_selector.agent.${item.id}`}
            />
          )}
          testID='ai_agent_selector.flat_list'
        />
      )}
      testID='ai_agent_selector'
    />
  );
}
