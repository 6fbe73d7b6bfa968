import {useState} from 'react';
import {StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {SearchBar} from '@/components/search/search_bar';
import {TeamList} from '@/components/team/team_list';
import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useClose} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {containsWords} from '@/utils/search_words';

/** After a reload in the browser it is given no teams. */
export function TeamSelectorList({teams = []}: Partial<PropsOf<typeof Screens.TEAM_SELECTOR_LIST>>) {
  const onSelect = useCallbackScreen(Screens.TEAM_SELECTOR_LIST);
  const close = useClose();
  const [term, setTerm] = useState('');
  const choose = usePreventDoubleTap((teamId: string) => {
    onSelect?.(teamId);
    return close();
  });
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='team_selector_list.screen'>
      <SearchBar
        autoFocus
        value={term}
        onChangeText={setTerm}
        onCancel={() => setTerm('')}
        testID='team_selector_list.search_bar'
      />
      <TeamList
        teams={teams.filter(({name, display_name}) => containsWords([display_name, name], term))}
        onPress={choose}
      />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({screen: {...LIST_COLUMN, gap: 12, padding: 12}});
