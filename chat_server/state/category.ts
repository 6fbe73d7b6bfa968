/*
 * Keeps each user's sidebar categories for a team and tells that user's clients of changes.
 * Reading goes through categoriesOf, which fits the stored list to the channels the user has now,
 * so joining or leaving a channel needs no update here. The writing functions start from that
 * fitted list, store a whole new list and publish an event. Position in the list is the order in
 * the sidebar, and the code relies on the favourites standing first.
 */
import type {CategoryType, RawCategory} from '@/types/category';

import {toJson} from '../http/json';
import {channelsOf, isConversation} from './access';
import {publish} from './events';
import {newId} from './ids';
import type {ChatState} from './state';

/**
 * The favourites have to stay at the top, since saving and creating split off the first category
 * as the favourites.
 */
const STANDARD: {type: CategoryType; display_name: string; sorting: RawCategory['sorting']}[] = [
  {type: 'favorites', display_name: 'Favorites', sorting: ''},
  {type: 'channels', display_name: 'Channels', sorting: ''},
  {type: 'direct_messages', display_name: 'Direct Messages', sorting: 'recent'},
];

/**
 * A user's sidebar in a team. Each channel is in it once: where the user has put it, or else with others of its kind.
 */
export function categoriesOf(state: ChatState, userId: string, teamId: string): RawCategory[] {
  // The standard categories are not stored until something changes. Their ids are built from type,
  // user and team, so they stay the same from one reading to the next.
  const stored = state.categories.get(userId, teamId) ?? standardCategories(userId, teamId);
  const channels = channelsOf(state, userId, teamId);
  const mine = new Set(channels.map((channel) => channel.id));
  const placed = new Set(stored.flatMap((category) => category.channel_ids));
  const unplaced = channels
    .filter((channel) => !placed.has(channel.id))
    .sort((a, b) => a.display_name.localeCompare(b.display_name));
  // Newcomers go above the channels already placed, and channels the user is no longer in are left
  // out. With a and b stored, b left and c joined, the list becomes c, a. The third category gets
  // sort_order 20.
  return stored.map((category, index) => {
    const newcomers = unplaced.filter(
      (channel) => category.type === (isConversation(channel) ? 'direct_messages' : 'channels'),
    );
    const channel_ids = [...newcomers.map(({id}) => id), ...category.channel_ids.filter((id) => mine.has(id))];
    return {...category, sort_order: index * 10, channel_ids};
  });
}

/** Changes categories that exist, and adds new ones below the favourites. A channel leaves its former category. */
export function saveCategories(
  state: ChatState,
  userId: string,
  teamId: string,
  changed: RawCategory[],
): RawCategory[] {
  const moved = new Set(changed.flatMap((category) => category.channel_ids));
  // A changed category replaces the old one as the same object, which the test for added ones
  // below relies on. The others give up the channels that have moved.
  const [favorites, ...others] = categoriesOf(state, userId, teamId).map(
    (category) =>
      changed.find(({id}) => id === category.id) ?? {
        ...category,
        channel_ids: category.channel_ids.filter((id) => !moved.has(id)),
      },
  );
  // Whatever did not take the place of an existing category is new.
  const added = changed.filter((category) => category !== favorites && !others.includes(category));
  state.categories.set(userId, teamId, [favorites, ...added, ...others]);

  // Read back instead of returning the input, so that sort_order and unplaced channels are filled
  // in.
  const saved = categoriesOf(state, userId, teamId).filter((category) => changed.some(({id}) => id === category.id));
  publish(state, 'sidebar_category_updated', {updatedCategories: toJson(saved)}, {user_id: userId, team_id: teamId});
  return saved;
}

/** The app can do none of these three, and only hears of them. A new category stands below the favourites. */
export function createCategory(state: ChatState, userId: string, teamId: string, display_name: string): void {
  const [favorites, ...others] = categoriesOf(state, userId, teamId);
  // Copies the favourites for the user, the team and the remaining fields, such as sorting and
  // collapsed.
  const category: RawCategory = {...favorites, id: newId(), type: 'custom', display_name, channel_ids: []};
  state.categories.set(userId, teamId, [favorites, category, ...others]);
  // Index 1 is the place just below the favourites, where the new category was put.
  const created = categoriesOf(state, userId, teamId)[1];
  publish(state, 'sidebar_category_created', {category: toJson(created)}, {user_id: userId, team_id: teamId});
}

export function deleteCategory(state: ChatState, userId: string, teamId: string, category_id: string): void {
  // Channels of the deleted category are then placed nowhere, so the next reading puts them with
  // others of their kind.
  const others = categoriesOf(state, userId, teamId).filter(({id}) => id !== category_id);
  state.categories.set(userId, teamId, others);
  publish(state, 'sidebar_category_deleted', {category_id}, {user_id: userId, team_id: teamId});
}

export function orderCategories(state: ChatState, userId: string, teamId: string, order: string[]): void {
  // The order should name each category: an id missing from it has index -1 and moves to the
  // front. Sorting in place is fine because categoriesOf returns a new array.
  const categories = categoriesOf(state, userId, teamId).sort((a, b) => order.indexOf(a.id) - order.indexOf(b.id));
  state.categories.set(userId, teamId, categories);
  publish(state, 'sidebar_category_order_updated', {order}, {user_id: userId, team_id: teamId});
}

function standardCategories(userId: string, teamId: string): RawCategory[] {
  return STANDARD.map((fields) => ({
    ...fields,
    id: `${fields.type}_${userId}_${teamId}`,
    user_id: userId,
    team_id: teamId,
    sort_order: 0,
    muted: false,
    collapsed: false,
    channel_ids: [],
  }));
}
