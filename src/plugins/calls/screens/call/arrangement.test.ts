import {arrange, LARGE, ROOMY, SMALL} from './arrangement';

const PHONE = {width: 390, height: 500};
const DESK = {width: 1600, height: 850};
const grid = {isStrip: false, isCrowded: false, isDesk: false};

test.each([
  {
    about: 'a few have room for their names',
    count: 4,
    area: PHONE,
    wish: grid,
    expected: {size: ROOMY, isCentred: true},
  },
  {about: 'nine fill the phone', count: 9, area: PHONE, wish: grid, expected: {size: LARGE, isCentred: true}},
  {about: 'a tenth makes all small', count: 10, area: PHONE, wish: grid, expected: {size: SMALL, isCentred: false}},
  {
    about: 'ten of them fit when small',
    count: 10,
    area: {width: 390, height: 530},
    wish: grid,
    expected: {size: SMALL, isCentred: true},
  },
  {
    about: 'three stand beside a shared screen',
    count: 3,
    area: {width: 390, height: 150},
    wish: {...grid, isStrip: true},
    expected: {size: SMALL, isCentred: true},
  },
  {
    about: 'a fourth makes the strip scroll',
    count: 4,
    area: {width: 390, height: 150},
    wish: {...grid, isStrip: true},
    expected: {size: SMALL, isCentred: false},
  },
  {
    about: 'an area narrower than a card has one a row',
    count: 2,
    area: {width: 90, height: 400},
    wish: {...grid, isCrowded: true},
    expected: {size: SMALL, isCentred: true},
  },
  {
    about: 'ten fill a desk in two rows',
    count: 10,
    area: DESK,
    wish: {...grid, isDesk: true, isCrowded: true},
    expected: {size: {avatar: 240, name: 300}, isCentred: true},
  },
  {
    about: 'fifty crowd a desk',
    count: 50,
    area: DESK,
    wish: {...grid, isDesk: true},
    expected: {size: SMALL, isCentred: true},
  },
])('$about', ({count, area, wish, expected}) => {
  expect(arrange(area, count, wish)).toEqual(expected);
});
