import {useEffect, useEffectEvent, useRef, useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import Animated, {useAnimatedStyle} from 'react-native-reanimated';
import {SafeAreaView} from 'react-native-safe-area-context';

import {Autocomplete} from '@/components/composer/autocomplete/autocomplete';
import {NavHeader} from '@/components/header/nav_header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {useTabSlide} from '@/components/tabs/use_tab_slide';
import {useTabs} from '@/components/tabs/use_tabs';
import {Events} from '@/constants/events';
import {Screens, SCREENS_AS_BOTTOM_SHEET} from '@/constants/screens';
import {TabTypes} from '@/constants/search';
import {Team} from '@/constants/team';
import {useObserved} from '@/database/hooks';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {usePropsFromParams} from '@/managers/navigation/params';
import {useFocusedScreen} from '@/managers/navigation/store';
import {device} from '@/platform/device';
import {useOwnRoute} from '@/platform/router';
import {type FileFilter, FileFilters} from '@/utils/file/kinds';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useDidUpdate} from '@/utils/hooks/use_did_update';
import {useHeldValue} from '@/utils/hooks/use_held_value';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';

import {Initial} from './initial';
import {RESULT_TABS, Results} from './results';
import {removeChannelAndUserFiltersFromString} from './terms';
import {useSearch} from './use_search';
import {useSearchBox} from './use_search_box';
import {useSearchHeader} from './use_search_header';

const PEOPLE_AND_CHANNELS = {user: true, channel: true, emoji: false, slash: false};
const SUGGESTIONS_OVERLAP = 4;

export function SearchTab() {
  const {database} = useServer();
  const currentTeamId = useObserved(() => observeCurrentTeamId(database), [database]);
  // Before the first team is known, its id is empty, which would mean all teams.
  return currentTeamId ? <SearchScreen currentTeamId={currentTeamId} /> : null;
}

function SearchScreen({currentTeamId}: {currentTeamId: string}) {
  const intl = useIntl();
  const [teamId, setTeamId] = useState(currentTeamId);
  const [height = 0, measure] = useMeasuredSize('height');
  const [, tabs] = useTabs(TabTypes.MESSAGES, RESULT_TABS, undefined, 'search.tabs');
  const isShown = useIsShown();
  const search = useSearch(isShown);
  const hasResults = search.term !== undefined;
  const box = useSearchBox(isShown, hasResults);

  const slide = useTabSlide(Screens.SEARCH);
  // The large title makes way only for a keyboard on the screen.
  const makesRoom = box.isFocused && !device.hasMouse();
  const {scrollRef, listScroll, scrollValue, lockValue, headerHeight, ...sizes} = useSearchHeader(
    makesRoom,
    hasResults,
  );
  const edge = useAnimatedStyle(() => ({top: lockValue || headerHeight.get()}));
  const fieldBottom = makesRoom || hasResults ? sizes.defaultHeight : sizes.largeHeight;

  function searchFor(term: string, inTeam = teamId, filter?: FileFilter) {
    box.settle(term.trim() && term);
    search.run(inTeam, term, filter);
  }

  function changeText(text: string) {
    box.field.onChangeText(text);
    if (text.trim() === '') {
      search.run(teamId, '');
    }
  }

  function pickTeam(pickedId: string) {
    const text = removeChannelAndUserFiltersFromString(search.term ?? box.text);
    setTeamId(pickedId);
    if (hasResults) {
      searchFor(text, pickedId);
    } else {
      box.settle(text);
    }
  }

  const hasChosenTeam = useRef(false);
  useAppEvent(Events.TEAM_SWITCH, (hasBegun) => {
    hasChosenTeam.current ||= hasBegun;
  });

  // The search follows the user to another team, unless it is about all teams. Results follow only a user who has
  // chosen that team. Whoever was led there, perhaps by one of the results, finds them as they were.
  useDidUpdate(() => {
    const follows = hasChosenTeam.current || !hasResults;
    hasChosenTeam.current = false;
    if (follows && teamId !== Team.ALL_TEAMS_ID && teamId !== currentTeamId) {
      setTeamId(currentTeamId);
      search.moveTo(currentTeamId);
      box.field.onChangeText(removeChannelAndUserFiltersFromString(box.text));
    }
  }, [currentTeamId]);

  useRouteTerm((term, itsTeamId) => {
    const inTeam = teamId === Team.ALL_TEAMS_ID ? teamId : itsTeamId;
    setTeamId(inTeam);
    searchFor(term, inTeam, FileFilters.ALL);
  });

  return (
    <SafeAreaView edges={['left', 'right']} style={styles.fill} testID='search_messages.screen'>
      <NavHeader
        isLargeTitle
        showBackButton={false}
        title={intl.formatMessage({id: 'screen.search.title', defaultMessage: 'Search'})}
        scrollValue={scrollValue}
        lockValue={lockValue}
        search={{
          ...box.field,
          onChangeText: changeText,
          placeholder: intl.formatMessage({id: 'screen.search.placeholder', defaultMessage: 'Search messages & files'}),
          onSubmitEditing: () => searchFor(box.text),
          onClear: () => searchFor(''),
          onCancel: () => searchFor(''),
        }}
      />
      <Animated.View style={[styles.fill, slide]} onLayout={measure}>
        <Animated.View style={edge}>
          <RoundedHeaderContext />
        </Animated.View>
        {hasResults ? (
          <View style={[styles.fill, {paddingTop: lockValue}]}>
            <Results search={search} tabs={tabs} teamId={teamId} onTeamPick={pickTeam} />
          </View>
        ) : (
          <Animated.ScrollView
            ref={scrollRef}
            {...listScroll}
            keyboardShouldPersistTaps='handled'
            contentContainerStyle={{paddingTop: sizes.largeHeight, minHeight: height + sizes.headerOffset}}
          >
            <Initial teamId={teamId} onTeamPick={pickTeam} onOptionPress={box.insert} onRecentPress={searchFor} />
          </Animated.ScrollView>
        )}
      </Animated.View>
      {box.isFocused && box.text.trim() !== search.term?.trim() && (
        <Autocomplete
          isSearch
          growDown
          autocompleteProviders={PEOPLE_AND_CHANNELS}
          teamId={teamId}
          value={box.text}
          cursorPosition={box.text.length}
          updateValue={box.field.onChangeText}
          position={fieldBottom - SUGGESTIONS_OVERLAP}
          availableSpace={height - fieldBottom}
          containerStyle={styles.suggestions}
        />
      )}
    </SafeAreaView>
  );
}

/** Whether the search shows, also while a sheet lies over it. */
function useIsShown(): boolean {
  const focused = useFocusedScreen() ?? '';
  return useHeldValue(focused, SCREENS_AS_BOTTOM_SHEET.has(focused)) === Screens.SEARCH;
}

/**
 * A pressed hashtag comes as a parameter, with the team of its message. It is taken out of the route, so that it counts
 * once for each press.
 */
function useRouteTerm(onTerm: (term: string, teamId: string) => void) {
  const route = useOwnRoute();
  const {searchTerm, teamId} = usePropsFromParams<typeof Screens.SEARCH>();
  const take = useEffectEvent(onTerm);
  useEffect(() => {
    if (searchTerm && teamId) {
      route.clearParams('searchTerm', 'teamId');
      take(searchTerm, teamId);
    }
  }, [route, searchTerm, teamId]);
}

const styles = StyleSheet.create({fill: {flex: 1}, suggestions: {zIndex: 11}});
