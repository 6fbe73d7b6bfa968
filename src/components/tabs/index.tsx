import {View} from 'react-native';

import {Badge} from '@/components/labels/badge';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {aroundText} from '@/constants/view';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {textSize, typography} from '@/theme/typography';

import {FormattedText} from '../formatted_text';

export type TabEntry<Id extends string = string> = {
  id: Id;
  name: {id: string; defaultMessage: string};
  count?: number;
  requiresUserAttention?: boolean;
};

export type TabsProps<Id extends string> = {
  tabs: TabEntry<Id>[];
  selectedTab: Id;
  onTabChange: (id: Id) => void;
  testID?: string;
};

export function Tabs<Id extends string>({tabs, selectedTab, onTabChange, testID = 'tabs'}: TabsProps<Id>) {
  const styles = getStyles(useTheme());
  return (
    <View style={styles.row} role='tablist'>
      {tabs.map((tab) => (
        <Tab key={tab.id} {...tab} isSelected={tab.id === selectedTab} handleTabChange={onTabChange} testID={testID} />
      ))}
    </View>
  );
}

type TabProps<Id extends string> = TabEntry<Id> & {
  isSelected: boolean;
  handleTabChange: (id: Id) => void;
  testID: string;
};

function Tab<Id extends string>({
  id,
  name,
  count,
  requiresUserAttention,
  isSelected,
  handleTabChange,
  testID,
}: TabProps<Id>) {
  const styles = getStyles(useTheme());
  return (
    <TouchFeedback
      role='tab'
      aria-selected={isSelected}
      onPress={() => handleTabChange(id)}
      style={[styles.tab, isSelected && styles.selectedTab]}
      testID={`${testID}.${id}.button`}
    >
      <FormattedText {...name} numberOfLines={1} style={[styles.label, isSelected && styles.selectedLabel]} />
      {count ? <Badge allowFontScaling value={count} style={styles.count} testID={`${testID}.${id}.badge`} /> : null}
      {requiresUserAttention && <View style={styles.dot} testID={`${testID}.${id}.dot`} />}
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    flexGrow: 1,
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    paddingVertical: 12,
    paddingHorizontal: 8,
    overflow: 'hidden',
  },
  tab: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: 4,
  },
  selectedTab: {backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
  label: {...typography('Body', 200, 'SemiBold'), color: changeOpacity(theme.centerChannelColor, 0.8)},
  selectedLabel: {color: theme.buttonBg},
  count: {
    ...typography('Body', 100, 'SemiBold'),
    ...textSize(14, 22),
    position: 'relative',
    top: 0,
    left: 0,
    alignSelf: 'center',
    height: aroundText(22),
    minWidth: aroundText(26),
    borderWidth: 0,
    borderRadius: aroundText(11),
    color: changeOpacity(theme.centerChannelColor, 0.8),
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  dot: {
    position: 'absolute',
    top: 8,
    right: 4,
    width: 6,
    height: 6,
    borderRadius: 3,
    backgroundColor: theme.sidebarTextActiveBorder,
  },
}));
