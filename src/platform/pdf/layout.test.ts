/*
 * Checks the layout by plain numbers, without a browser: few pages are drawn however long the
 * document is, and a spot survives a change of layout.
 */
import {layOutPages, pageAt, pagesNear, pointOf, spotAt} from './layout';

const A4 = Math.SQRT2;
const LONG_DOCUMENT = Array<number>(2000).fill(A4);

test.each([
  {of: 'a long document', ratios: LONG_DOCUMENT, place: 0, zoom: 1, most: 3},
  {of: 'a long document', ratios: LONG_DOCUMENT, place: 0.5, zoom: 1, most: 4},
  {of: 'a long document, enlarged', ratios: LONG_DOCUMENT, place: 0.999, zoom: 5, most: 3},
  {of: 'a document of slides', ratios: Array<number>(300).fill(0.5), place: 1, zoom: 1, most: 9},
  {of: 'one page', ratios: [A4], place: 0, zoom: 1, most: 1},
])('of $of only what is near $place of its height is drawn', ({ratios, place, zoom, most}) => {
  // An A4 page is 374 wide here and takes about 537 with its gap. The pages near cover two view
  // heights, 1576, and so touch at most four.
  const view = {width: 390, height: 788};
  const layout = layOutPages(ratios, view.width, zoom);
  // A single page is lower than the view, so there is nothing to scroll.
  const top = place * Math.max(0, layout.height - view.height);
  const near = pagesNear(layout, top, view.height);
  expect(near).toContain(pageAt(layout, top));
  expect(near).toContain(pageAt(layout, top + view.height));
  expect(near.length).toBeLessThanOrEqual(most);
});

test('a spot is found again after the pages above it have changed and everything was enlarged', () => {
  // Lies on the second page, which begins at about 545: `down` is about 0.66 and `across` about
  // 0.25.
  const spot = spotAt(layOutPages([A4, A4, A4], 390, 1), {x: 100, y: 900});
  const changed = layOutPages([0.5, 2, A4], 390, 3);
  const found = spotAt(changed, pointOf(changed, spot));
  expect(found.page).toBe(1);
  expect(found.down).toBeCloseTo(spot.down);
  expect(found.across).toBeCloseTo(spot.across);
});
