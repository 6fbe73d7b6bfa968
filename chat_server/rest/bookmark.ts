/*
 * Keeps the bookmarks of a channel and tells its clients about each change. A change first passes
 * the check of the right to make it, then alters the store, and is announced last, so a refused
 * request is not announced. Deleted bookmarks stay in the store with a time of deletion, which
 * lets a client that asks for changes since a given time learn of them.
 */
import type {RawChannelBookmark} from '@/types/bookmark';

import {invalid} from '../http/errors';
import {created} from '../http/reply';
import {connectionIdOf} from '../http/request';
import {type Context, route} from '../http/router';
import {privacyOf, readableChannel, writableChannel} from '../state/access';
import {isLive} from '../state/collections';
import {type EventName, publish} from '../state/events';
import {newId} from '../state/ids';
import {readableFile} from './file';

type ChannelContext = Context<'channelId'>;
type Change = 'add' | 'edit' | 'delete';

export const bookmarkRoutes = [
  route('GET /channels/:channelId/bookmarks', (context) => {
    // With a time, deleted bookmarks are included, as their deletion is a change too; without one,
    // the client gets just the live ones.
    const since = context.query.number('bookmarks_since');
    return bookmarksOf(context).filter((bookmark) => (since ? bookmark.update_at >= since : isLive(bookmark)));
  }),

  route('POST /channels/:channelId/bookmarks', (context) => {
    const {state, me, params, body} = context;
    allow(context, 'add');
    const now = state.clock.now();
    // The new bookmark goes after the last live one: with orders 0, 1 and 2 it gets 3, and in an
    // empty channel -1 + 1 = 0.
    const bookmark = save(context, {
      id: newId(),
      channel_id: params.channelId,
      owner_id: me.id,
      type: body.field('type').oneOf(['link', 'file']),
      display_name: '',
      sort_order: (bookmarksOf(context).findLast(isLive)?.sort_order ?? -1) + 1,
      create_at: now,
      update_at: now,
      delete_at: 0,
    });
    announce(context, 'channel_bookmark_created', 'bookmark', bookmark);
    return created(bookmark);
  }),

  // Somebody else's bookmark is replaced rather than changed, so that each bookmark has a single author.
  route('PATCH /channels/:channelId/bookmarks/:bookmarkId', (context) => {
    const {state, me} = context;
    const bookmark = changeable(context, 'edit');
    const now = state.clock.now();
    const isMine = bookmark.owner_id === me.id;
    const identity = isMine ? {} : {id: newId(), owner_id: me.id, original_id: bookmark.id, create_at: now};
    // The copy has to be saved before the old bookmark is marked as deleted. If the request is
    // invalid, saving throws and the old one stays as it was.
    const updated = save(context, {...bookmark, ...identity, update_at: now});
    const result = isMine ? {updated} : {updated, deleted: Object.assign(bookmark, {delete_at: now, update_at: now})};
    announce(context, 'channel_bookmark_updated', 'bookmarks', result);
    return result;
  }),

  route('POST /channels/:channelId/bookmarks/:bookmarkId/sort_order', (context) => {
    const moved = changeable(context, 'edit');
    const bookmarks = bookmarksOf(context).filter((bookmark) => isLive(bookmark) && bookmark !== moved);
    // The position counts without the moved bookmark: moving A to 2 in A, B, C gives B, C, A.
    bookmarks.splice(context.body.number(), 0, moved);
    // Numbering the whole row anew closes gaps and removes duplicates. All get a new time, so that
    // a client asking for changes sees the new order.
    bookmarks.forEach((bookmark, sort_order) =>
      Object.assign(bookmark, {sort_order, update_at: context.state.clock.now()}),
    );
    announce(context, 'channel_bookmark_sorted', 'bookmarks', bookmarks);
    return bookmarks;
  }),

  route('DELETE /channels/:channelId/bookmarks/:bookmarkId', (context) => {
    const now = context.state.clock.now();
    const bookmark = Object.assign(changeable(context, 'delete'), {delete_at: now, update_at: now});
    announce(context, 'channel_bookmark_deleted', 'bookmark', bookmark);
    return bookmark;
  }),
];

/**
 * Includes deleted bookmarks, so callers have to filter them out where they matter.
 */
function bookmarksOf(context: ChannelContext): RawChannelBookmark[] {
  const channel = readableChannel(context, context.params.channelId);
  return context.state.bookmarks
    .all()
    .filter((bookmark) => bookmark.channel_id === channel.id)
    .sort((a, b) => a.sort_order - b.sort_order);
}

function allow(context: ChannelContext, change: Change): void {
  const channel = context.state.channels.require(context.params.channelId);
  writableChannel(context, channel.id, `${change}_bookmark_${privacyOf(channel)}_channel`);
}

function changeable(context: Context<'channelId' | 'bookmarkId'>, change: Change): RawChannelBookmark {
  const {channelId, bookmarkId} = context.params;
  allow(context, change);
  // The channel must match as well, since the right was checked for the channel in the path;
  // otherwise that right would reach bookmarks of other channels.
  return context.state.bookmarks.requireWhere(
    (entry) => entry.id === bookmarkId && entry.channel_id === channelId && isLive(entry),
  );
}

/** Stores the bookmark with the changes that the request asks for. */
function save(context: ChannelContext, base: RawChannelBookmark): RawChannelBookmark {
  const bookmark = {...base, ...context.body.textFields('display_name', 'link_url', 'image_url', 'emoji', 'file_id')};
  // The check looks at the merged result, so an edit may send a single field and still pass.
  if (!bookmark.display_name || !(bookmark.type === 'link' ? bookmark.link_url : bookmark.file_id)) {
    throw invalid('bookmark');
  }
  // Looked up on each save, so that the stored details belong to the current file and the person
  // saving must be able to read it.
  const file = bookmark.file_id ? readableFile(context, bookmark.file_id).info : undefined;
  return context.state.bookmarks.save({...bookmark, file});
}

/**
 * The value travels as JSON inside the event, and the connection that made the change is named so
 * that it can be left out.
 */
function announce({state, params, request}: ChannelContext, name: EventName, key: string, value: unknown): void {
  publish(
    state,
    name,
    {[key]: JSON.stringify(value)},
    {channel_id: params.channelId, omitConnectionId: connectionIdOf(request)},
  );
}
