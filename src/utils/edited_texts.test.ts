// Messages put together by chance, opened for an edit, changed in one word and saved. All else stays as it was written,
// and so do the people who are mentioned, whoever joins or is renamed meanwhile.

import {chooser, seedsOr} from '@test/chance';
import {aUser} from '@test/fixtures';

import {changeMarkedText, retypeMarkedText} from './marked_text';
import {buildMentionNameIndex, EMPTY_MENTION_NAME_INDEX, toDisplayMentions, toStoredMentions} from './mention_names';

const USERNAMES = [
  'an',
  'anna',
  'anna.le',
  'anna.le2',
  'ben',
  'ben_ho',
  'carol',
  'le-',
  'minsu',
  'sean',
  'tha',
  'thao',
];
const NAMES = [
  'An ¦ Anna ¦ Anna Le ¦ Anna Le Ho ¦ Anna Lee ¦ anna.le ¦ ben ¦ Ben ¦ Ben Ho ¦ Ben Ho Jr. ¦ Le-Ho ¦ Ho (Sales) ¦ Lan @ Ho',
  'Thảo ¦ Thảo Võ ¦ Tha\u0309o ¦ 민수 ¦ 민수님 ¦ 李 ¦ 李伟 ¦ มานี ¦ มานี จัน ¦ علي ¦ علي حسن ¦ Sean O`Brien ¦ carol ¦ channel',
].flatMap((names) => names.split(' ¦ '));
/** "U" stands for a username, "N" for a name and "W" for a word. */
const PIECES = [
  'W ¦ W, ¦ W. ¦ (W) ¦ @ ¦ @@ ¦ - ¦ . ¦ ` ¦ `W` ¦ ```W``` ¦ W@U ¦ W@U.example ¦ @W ¦ @here ¦ @all, W',
  '@U ¦ @U ¦ @U ¦ @U: W ¦ @U, W ¦ @U. W ¦ @U... ¦ (@U) ¦ -@U- ¦ `@U` ¦ @@U ¦ @U@U ¦ @U/@U ¦ @U W ¦ @U N ¦ @UN ¦ N@U ¦ **@U**',
  '@N ¦ @N ¦ @N W ¦ @N, W ¦ N ¦ @tất cả ¦ @mọi người W ¦ @U님 ¦ @ทุกคน W ¦ @الجميع W ¦ 请问@U在吗',
  'https://W.example/@U ¦ www.W.example/@N',
].flatMap((pieces) => pieces.split(' ¦ '));

test.each(seedsOr('1-500'))('an edit changes nothing but what was edited (seed %i)', (seed) => {
  const choose = chooser(seed);
  const someNames = () =>
    choose([
      EMPTY_MENTION_NAME_INDEX,
      buildMentionNameIndex(
        USERNAMES.map((username) => aUser({username, first_name: choose(['', ...NAMES]), last_name: '', nickname: ''})),
      ),
    ]);
  const fill = (piece: string, index: number) =>
    piece.replace(/[NUW]/g, (kind) =>
      kind === 'W' ? `w${index}w` : kind === 'N' ? choose(NAMES) : choose([...USERNAMES, 'BEN', 'Anna.Le']),
    );
  const message = ['W', ...Array.from({length: choose([1, 2, 4, 8])}, () => choose(PIECES))]
    .map(fill)
    .join(choose([' ', ' ', ', ', '\n']));

  const opened = toDisplayMentions(message, someNames());
  const word = choose(message.match(/w\d/g) ?? []);
  const at = opened.text.indexOf(word) + word.length;
  const typed = `${opened.text.slice(0, at)}x${opened.text.slice(at)}`;
  const cursor = choose([at, at + 1]);
  const changed = choose([
    () => changeMarkedText(opened, typed, cursor),
    () => retypeMarkedText(opened, opened.text, typed, cursor),
  ])();
  const saved = toStoredMentions(changed.text, someNames(), changed.picks);
  expect(saved).toBe(message.replace(word, `${word}x`));
});
