/*
 * Serves custom emojis by list, id, name, image and search. Autocomplete and the search route
 * share `search`, which filters the list that `byName` puts in order, so their results come out
 * alphabetically.
 */
import type {RawCustomEmoji} from '@/types/custom_emoji';

import {found} from '../http/errors';
import {download} from '../http/reply';
import {route} from '../http/router';
import type {ChatState} from '../state/state';

export const emojiRoutes = [
  route('GET /emoji', ({state, query}) =>
    query.page(query.text('sort') === 'name' ? byName(state) : state.emojis.all()),
  ),
  route('GET /emoji/:emojiId', ({state, params}) => state.emojis.require(params.emojiId)),
  route('GET /emoji/name/:name', ({state, params}) => state.emojis.requireWhere(({name}) => name === params.name)),
  route('GET /emoji/:emojiId/image', ({state, params}) => {
    // Two lookups can fail here: the emoji by its id, then its picture, which is kept apart in
    // `state.pictures`.
    const {bytes, mimeType} = found(state.pictures.get(state.emojis.require(params.emojiId).id), 'emoji');
    return download(bytes, mimeType);
  }),
  route('GET /emoji/autocomplete', ({state, query}) => search(state, query.text('name'), true)),
  route('POST /emoji/search', ({state, body}) =>
    search(state, body.field('term').text(), body.field('prefix_only').flag()),
  ),
];

function search(state: ChatState, term: string, isPrefix: boolean): RawCustomEmoji[] {
  // Lowering the term lets “SMI” find “smile”; names are compared as stored. An empty term matches
  // every emoji in both modes.
  const wanted = term.toLowerCase();
  return byName(state).filter(({name}) => (isPrefix ? name.startsWith(wanted) : name.includes(wanted)));
}

function byName(state: ChatState): RawCustomEmoji[] {
  return state.emojis.all().sort((a, b) => a.name.localeCompare(b.name));
}
