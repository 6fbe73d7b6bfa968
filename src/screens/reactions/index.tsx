import {BottomSheetFlatList} from '@gorhom/bottom-sheet';
import {useEffect, useRef, useState} from 'react';
import {type LayoutChangeEvent, ScrollView, Text} from 'react-native';

import {fetchUsersByIds} from '@/actions/remote/user';
import {BottomSheet} from '@/components/bottom_sheet/bottom_sheet';
import {SHEET_PADDING} from '@/components/bottom_sheet/sizes';
import {ReactionChip} from '@/components/reactions/chip';
import {type ReactionGroup, useReactionGroups} from '@/components/reactions/groups';
import {UserItem} from '@/components/user/user_item';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observePost} from '@/database/queries/post';
import {observeReactionsForPost} from '@/database/queries/reaction';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {openUserProfile} from '@/managers/navigation/openers';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {afterSheet} from '@/managers/navigation/sheet';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {getEmojiByName} from '@/utils/emoji/names';

/** Who reacted to a post, emoji by emoji. */
export function ReactionsScreen(props: PropsOf<typeof Screens.REACTIONS>) {
  return <BottomSheet screen={Screens.REACTIONS} renderContent={() => <Reactors {...props} />} testID='reactions' />;
}

function Reactors({postId, initialEmoji, location}: PropsOf<typeof Screens.REACTIONS>) {
  const styles = getStyles(useTheme());
  const {serverUrl, database} = useServer();
  const post = useObserved(() => observePost(database, postId), [database, postId]);
  const reactions = useObserved(() => observeReactionsForPost(database, postId), [database, postId]);
  const groups = useReactionGroups(reactions);
  const [chosen, setChosen] = useState(initialEmoji);
  const selected = groups.find(({emojiName}) => emojiName === chosen) ?? groups.at(0);

  useEffect(() => {
    if (selected) {
      startDetached(fetchUsersByIds(serverUrl, selected.userIds), 'Fetching who reacted');
    }
  }, [serverUrl, selected]);

  if (!post || !selected) {
    return null;
  }
  const {emojiName, userIds} = selected;
  const aliases = getEmojiByName(emojiName)?.short_names ?? [emojiName];
  const openProfile = ({id}: {id: string}) =>
    afterSheet(() => openUserProfile({userId: id, channelId: post.channelId, location}));
  return (
    <>
      <EmojiBar groups={groups} selected={selected} onSelect={setChosen} />
      <Text numberOfLines={1} style={styles.aliases} testID={`emoji_aliases.${emojiName}`}>
        {aliases.map((alias) => `:${alias}:`).join('  ')}
      </Text>
      <BottomSheetFlatList
        style={styles.list}
        contentContainerStyle={styles.rows}
        key={emojiName}
        data={userIds}
        keyExtractor={(userId) => userId}
        renderItem={({item}) => <Reactor userId={item} onPress={openProfile} />}
        testID='reactions.reactors_list.flat_list'
      />
    </>
  );
}

type BarProps = {groups: ReactionGroup[]; selected: ReactionGroup; onSelect: (emojiName: string) => void};

const ROOM_BEFORE_SELECTED = 140;

function EmojiBar({groups, selected, onSelect}: BarProps) {
  const styles = getStyles(useTheme());
  const bar = useRef<ScrollView>(null);
  const [firstSelected] = useState(selected.emojiName);
  const reveal = ({nativeEvent: {layout}}: LayoutChangeEvent) =>
    bar.current?.scrollTo({x: Math.max(0, layout.x - ROOM_BEFORE_SELECTED), animated: false});
  return (
    <ScrollView ref={bar} horizontal role='tablist' overScrollMode='never' style={styles.bar}>
      {groups.map((group) => (
        <ReactionChip
          key={group.emojiName}
          group={group}
          highlight={group === selected}
          role='tab'
          aria-selected={group === selected}
          onPress={() => onSelect(group.emojiName)}
          onLayout={group.emojiName === firstSelected ? reveal : undefined}
          style={styles.chip}
        />
      ))}
    </ScrollView>
  );
}

function Reactor({userId, onPress}: {userId: string; onPress: (user: {id: string}) => unknown}) {
  const {database} = useServer();
  const user = useObserved(() => observeUser(database, userId), [database, userId]);
  return <UserItem user={user} onUserPress={onPress} testID='reactions.reactor_item' />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  bar: {flexGrow: 0, flexShrink: 0, height: 44},
  chip: {alignSelf: 'flex-start', marginRight: 12},
  // The list is as wide as the sheet, or it would cut off the highlight and the focus ring of its rows.
  list: {marginHorizontal: -SHEET_PADDING},
  rows: {paddingHorizontal: SHEET_PADDING},
  aliases: {...typography('Body', 75, 'SemiBold'), flexShrink: 0, marginBottom: 16, color: theme.centerChannelColor},
}));
