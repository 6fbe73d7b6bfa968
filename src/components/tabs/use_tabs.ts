import {useState} from 'react';

import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

import type {TabEntry, TabsProps} from '.';

/** Keeps the selected tab. A press on the tab that is already selected calls `onChange` too. */
export function useTabs<Id extends string>(
  initialTab: NoInfer<Id>,
  tabs: TabEntry<Id>[],
  onChange?: (id: Id) => void,
  testID?: string,
): [selectedTab: Id, props: TabsProps<Id>] {
  const [selectedTab, setSelectedTab] = useState<Id>(initialTab);
  const onTabChange = useLatestCallback((id: Id) => {
    setSelectedTab(id);
    onChange?.(id);
  });
  return [selectedTab, {tabs, selectedTab, onTabChange, testID}];
}
