import {THEMES} from '@/constants/themes';

import {blendColors, changeOpacity, getKeyboardAppearanceFromTheme, readableWith} from './colors';

test.each([
  ['#fff', 0.16, 'rgba(255,255,255,0.16)'],
  ['1C58D9', 1, 'rgba(28,88,217,1)'],
  ['#1c58d980', 0.5, 'rgba(28,88,217,0.5)'],
  ['rgb(10,20,30)', 0.3, 'rgba(10,20,30,0.3)'],
  ['rgba(10,20,30,0.5)', 0.3, 'rgba(10,20,30,0.15)'],
])('%s at opacity %d is %s', (color, opacity, expected) => {
  expect(changeOpacity(color, opacity)).toBe(expected);
});

test.each([
  ['#1c58d9', 0.08, false, 'rgba(25,80,199,1)'],
  ['#1c58d9', 0.16, false, 'rgba(23,73,182,1)'],
  ['#192a4d', 0.2, true, '#14213d'],
  ['#001831', 0.2, true, '#001327'],
])('%s darkened by %d (as hex: %s) is %s', (color, ratio, asHex, expected) => {
  expect(blendColors(color, '#000000', ratio, {asHex})).toBe(expected);
});

test.each([
  {name: 'stays when it can be read', other: '#FFF', color: '#1C58D9', expected: '#1C58D9'},
  {name: 'is darkened beside white', other: '#ffffff', color: '#4a7ce8', expected: '#426fd0'},
  {name: 'is lightened on a dark ground', other: '#191b1f', color: '#d24b4e', expected: '#d65d5f'},
  {name: 'stays beside a colour that cannot be read from its text', other: '', color: '#d24b4e', expected: '#d24b4e'},
])('a colour $name', ({other, color, expected}) => {
  expect(readableWith(other, color)).toBe(expected);
});

test('the keyboard is dark under dark themes', () => {
  const {vesk, veskDark} = THEMES;
  expect([vesk, veskDark].map(getKeyboardAppearanceFromTheme)).toEqual(['light', 'dark']);
});
