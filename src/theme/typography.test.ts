/*
 * Checks which family and weight `typography` picks, including its defaults and the switch of
 * headings to Metropolis above size 100.
 */
import {typography} from './typography';

test.each<[Parameters<typeof typography>, string, string]>([
  [[], 'OpenSans', '400'],
  [['Body', 300, 'Light'], 'OpenSans-Light', '300'],
  [['Heading', 100], 'OpenSans-SemiBold', '600'],
  [['Heading', 200], 'Metropolis-SemiBold', '600'],
  [['Heading', 200, 'Regular'], 'Metropolis', '400'],
])('%j is set in %s', (asked, fontFamily, fontWeight) => {
  // `toMatchObject` ignores the sizes in the result. The bare family names hold only off the web,
  // where `withStandIn` adds nothing.
  expect(typography(...asked)).toMatchObject({fontFamily, fontWeight});
});
