/*
 * Runs the keeper on a fake page of equally high rows. Each test changes that page and then calls
 * `look`, because the keeper judges a change against what its previous update remembered.
 */
import {PositionKeeper} from './position_keeper';
import type {Viewport} from './viewport';

const ROW = 100;
const HEIGHT = 700;

/** Only as much of a page as moves: rows of one height. */
function openList(rows: number, readAt: number) {
  const viewport = {
    scrollTop: 0,
    height: HEIGHT,
    contentHeight: rows * ROW,
    get offset() {
      return this.contentHeight - HEIGHT - this.scrollTop;
    },
    topOf(index: number) {
      return this.contentHeight - (index + 1) * ROW;
    },
    indexesWithin() {
      const first = Math.floor(this.offset / ROW);
      return Array.from({length: HEIGHT / ROW}, (_, place) => first + place);
    },
    refresh() {},
    offsetFor({index}: {index: number}) {
      return this.contentHeight - HEIGHT - this.topOf(index);
    },
    scrollTo(offset: number) {
      this.scrollTop = this.contentHeight - HEIGHT - offset;
    },
    scrollBy(points: number) {
      this.scrollTop += points;
    },
  };
  const position = new PositionKeeper(viewport as unknown as Viewport);
  // With `newRows` 1 the keys begin at `row -1`, so older rows keep their keys at an index one
  // higher.
  const look = (newRows = 0) =>
    position.update(
      Array.from({length: viewport.contentHeight / ROW}, (_, row) => `row ${row - newRows}`),
      ROW,
    );
  // The keeper has no keys yet, so this look scrolls to the newest end; the next one records the
  // anchors at `readAt`.
  look();
  viewport.scrollTop = readAt;
  look();
  return {viewport, position, look};
}

beforeAll(() => {
  // If this were false, the keeper would add its shift to the browser's own: 30,800 would become
  // 60,800.
  globalThis.CSS = {supports: () => true} as unknown as typeof CSS;
});

test.each([
  {when: 'the browser has left it to the list', moved: 0, to: 30_800},
  {when: 'the browser has kept it', moved: 30_000, to: 30_800},
  {when: 'a script scrolls and the browser has kept it', moved: 29_800, to: 30_600},
  {when: 'a script scrolls and the browser has left it to the list', moved: -200, to: 30_600},
])('a page of older rows leaves the reader in place: $when', ({moved, to}) => {
  const {viewport, look} = openList(60, 800);

  // The anchor shifts by 30,000. A move of 29,800 is within a screen of that and passes for the
  // browser's; -200 is not, so 600 + 30,000 gives 30,600.
  viewport.contentHeight += 300 * ROW;
  viewport.scrollTop += moved;
  look();

  expect(viewport.scrollTop).toBe(to);
});

test.each([
  {to: 'a row near the newest end follows new rows', index: 7, offset: 0},
  {to: 'an older row stays there while new rows come', index: 30, offset: 2700},
])('a list that has jumped to $to', ({index, offset}) => {
  const {viewport, position, look} = openList(60, 5300);

  // Row 7 heads for offset 100, still within the follow distance, so a new row takes the list to
  // 0. Row 30 heads for 2400 and gains 100 with each new row.
  position.jumpToRow({index, animated: false, viewPosition: 1, viewOffset: 0});
  for (const newRows of [1, 2, 3]) {
    viewport.contentHeight += ROW;
    look(newRows);
  }

  expect(viewport.offset).toBe(offset);
});
