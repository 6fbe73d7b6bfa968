/*
 * Checks how emoji names are resolved, offered by the picker and the search, and recognised in
 * messages, against the app's own table. `parrot_party` plays a server's own emoji: it counts just
 * where it is passed in.
 */
import {CategoryNames} from './categories';
import {fillEmoji, getEmojiByName, getEmojiFirstAlias, getValidEmojis, glyphOf} from './names';
import {getEmojis, makeEmojiSearchIndex, searchEmojis} from './search';
import {getEmojiTables} from './tables';
import {hasJumboEmojiOnly, isReactionMatch, matchEmoticons} from './text';

const custom = [{name: 'parrot_party'}];

// A tone that an emoji lacks leaves the name as it is, without a glyph. "constructor" would be
// found if the aliases were keys of a plain object instead of a Map.
test.each([
  ['grinning', 'grinning', '😀'],
  ['thumbsup', '+1', '👍'],
  ['heart', 'heart', '❤️'],
  ['thumbsup_dark_skin_tone', '+1_dark_skin_tone', '👍🏿'],
  ['hand_medium_light_skin_tone', 'hand_medium_light_skin_tone', '✋🏼'],
  ['heart_dark_skin_tone', 'heart_dark_skin_tone', undefined],
  ['constructor', 'constructor', undefined],
])('%s is stored as %s and drawn as %s', (name, firstAlias, glyph) => {
  const image = getEmojiByName(name)?.image;
  expect([getEmojiFirstAlias(name), image && glyphOf(image)]).toEqual([firstAlias, glyph]);
});

test('each section of the picker has cells whose names lead back to their own emoji', () => {
  const {Emojis, EmojiIndicesByCategory} = getEmojiTables();
  expect(['recent', ...EmojiIndicesByCategory.keys()]).toEqual(CategoryNames);
  const cells = [...EmojiIndicesByCategory].flatMap(([key, list]) =>
    list.map((index) => ({index, ...fillEmoji(key, index)})),
  );
  // Compares by identity, which works because the full table reuses the entries of the plain one.
  // An alias listed twice would fail here, as the later index wins.
  expect(cells.filter(({name, index}) => getEmojiByName(name) !== Emojis[index])).toEqual([]);
});

test.each([
  ['default', 'smile', 'smile'],
  ['default', 'HEART', 'heart'],
  ['default', 'rokcet', 'rocket'],
  ['default', 'parrot_p', 'parrot_party'],
  ['1F3FF', 'hand', 'hand_dark_skin_tone'],
])('in the tone %s, a search for %s finds %s first', (tone, term, first) => {
  // The tone's ending is cut off before ranking, so "hand_dark_skin_tone" counts as a four-letter
  // name that begins with the term.
  expect(searchEmojis(makeEmojiSearchIndex(getEmojis(tone, custom)), term)[0]).toBe(first);
});

test('the emoji that a message uses are those outside its code that exist', () => {
  // In "10:100:5" the colon follows a digit, so no name begins there.
  const message = ":tada: `:cat:` :nothing: at 10:100:5 :parrot_party: ;) :'( </3\n```\n:dog:\n```";
  expect(getValidEmojis(matchEmoticons(message), custom)).toEqual([
    'tada',
    'parrot_party',
    'wink',
    'cry',
    'broken_heart',
  ]);
});

test.each([
  [' +:+1: \n', {emoji: '+1', add: true}],
  ['-:parrot_party:', {emoji: 'parrot_party', add: false}],
  ['+:nothing:', undefined],
  ['+:smile: yes', undefined],
])('%j is read as the reaction %j', (message, reaction) => {
  expect(isReactionMatch(message, custom)).toEqual(reaction);
});

// The second row holds exactly eight graphemes, the most allowed: family, flag, keycap, thumb,
// heart and three faces.
test.each([
  [':smile::parrot_party:\n:D', true],
  ['👨‍👩‍👧‍👦🇻🇳 1️⃣👍🏿❤️😀😀😀', true],
  ['😀'.repeat(9), false],
  [':smile: ok', false],
  [':nothing:', false],
  ['12', false],
  ['©', false],
  [' ', false],
])('%j is drawn large: %s', (message, isJumbo) => {
  expect(hasJumboEmojiOnly(message, ['parrot_party'])).toBe(isJumbo);
});
