import {defineMessages, useIntl} from 'react-intl';
import {View} from 'react-native';

import {removeSearchFromTeamSearchHistory} from '@/actions/local/search_history';
import {FormattedText} from '@/components/formatted_text';
import {MenuDivider} from '@/components/menu/menu_divider';
import {OptionItem} from '@/components/option_item';
import {Team} from '@/constants/team';
import {useObserved} from '@/database/hooks';
import {observeTeam, queryTeamSearchHistoryByTeamId} from '@/database/queries/team';
import {useServer} from '@/database/server_context';
import {KeepFocus} from '@/platform/composer_input';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {TeamPicker} from './team_picker';

const descriptions = defineMessages({
  from: {id: 'mobile.search.modifier.from', defaultMessage: 'a specific user'},
  in: {id: 'mobile.search.modifier.in', defaultMessage: 'a specific channel'},
  exclude: {id: 'mobile.search.modifier.exclude', defaultMessage: 'exclude search terms'},
  phrases: {id: 'mobile.search.modifier.phrases', defaultMessage: 'messages with phrases'},
});

/** `cursorPosition` counts from the end of the term. */
export type SearchOption = {
  name: keyof typeof descriptions;
  term: string;
  needsTeam?: boolean;
  cursorPosition?: number;
};

const OPTIONS: SearchOption[] = [
  {name: 'from', term: 'From:', needsTeam: true},
  {name: 'in', term: 'In:', needsTeam: true},
  {name: 'exclude', term: '-'},
  {name: 'phrases', term: '""', cursorPosition: -1},
];

type Props = {
  teamId: string;
  onTeamPick: (teamId: string) => void;
  onOptionPress: (option: SearchOption) => void;
  onRecentPress: (term: string) => void;
};

/**
 * What shows before a search. A press leaves the focus in the box, or the rows would move away from under the mouse.
 */
export function Initial({teamId, onTeamPick, onOptionPress, onRecentPress}: Props) {
  const styles = getStyles(useTheme());
  const hasTeam = teamId !== Team.ALL_TEAMS_ID;
  return (
    <KeepFocus style={styles.content}>
      <View style={styles.head}>
        <FormattedText
          id='screen.search.modifier.header'
          defaultMessage='Search options'
          role='heading'
          aria-level={2}
          style={styles.title}
          testID='search.modifier.header'
        />
        <TeamPicker teamId={teamId} onPick={onTeamPick} />
      </View>
      {OPTIONS.filter(({needsTeam}) => hasTeam || !needsTeam).map((option) => (
        <Modifier key={option.name} option={option} onPress={onOptionPress} />
      ))}
      {hasTeam && <RecentSearches teamId={teamId} onPress={onRecentPress} />}
    </KeepFocus>
  );
}

function Modifier({option, onPress}: {option: SearchOption; onPress: Props['onOptionPress']}) {
  const description = useIntl().formatMessage(descriptions[option.name]);
  const press = usePreventDoubleTap(() => onPress(option));
  return (
    <OptionItem
      type='default'
      icon='plus-box-outline'
      inline
      label={option.term}
      description={` ${description}`}
      action={press}
      testID={`search.modifier.${option.name}`}
    />
  );
}

function RecentSearches({teamId, onPress}: {teamId: string; onPress: Props['onRecentPress']}) {
  const {serverUrl, database} = useServer();
  const styles = getStyles(useTheme());
  const team = useObserved(() => observeTeam(database, teamId), [database, teamId]);
  const searches = useObserved(() => queryTeamSearchHistoryByTeamId(database, teamId).observe(), [database, teamId]);
  if (!searches?.length) {
    return null;
  }
  return (
    <View testID='search.recents_list'>
      <MenuDivider marginBottom={0} />
      <View style={styles.head}>
        <FormattedText
          id='smobile.search.recent_title'
          defaultMessage='Recent searches in {teamName}'
          values={{teamName: team?.displayName ?? ''}}
          role='heading'
          aria-level={2}
          numberOfLines={2}
          style={styles.title}
        />
      </View>
      {searches.map(({id, term}) => (
        <OptionItem
          key={id}
          type='remove'
          icon='clock-outline'
          label={term}
          action={() => onPress(term)}
          onRemove={() => startDetached(removeSearchFromTeamSearchHistory(serverUrl, id), 'Forgetting a search')}
          testID={`search.recent_item.${term}`}
        />
      ))}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  content: {paddingHorizontal: 20},
  head: {minHeight: 40, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginTop: 12},
  title: {...typography('Heading', 300), flexShrink: 1, color: theme.centerChannelColor},
}));
