import {THEMES} from '@/constants/themes';

import {setThemeDefaults} from './defaults';

const {vesk, veskDark, indigo} = THEMES;

test.each([
  ['VESK Tối', veskDark],
  ['Tavrinelle Dark', indigo],
])('the type %s stands for a built-in theme, whatever else is stored', (type, theme) => {
  expect(setThemeDefaults({type, sidebarBg: '#123456'})).toBe(theme);
});

test.each([
  {
    name: 'is put in lower case and filled up',
    stored: {type: 'Custom', linkColor: '#ABCDEF', buttonBg: ''},
    own: {type: 'custom', linkColor: '#abcdef', buttonBg: ''},
  },
  {name: 'is not mistaken for a built-in one', stored: {type: 'denim'}, own: {type: 'denim'}},
  {
    name: 'gets its team bar from its header',
    stored: {sidebarHeaderBg: '#192A4D'},
    own: {sidebarHeaderBg: '#192a4d', sidebarTeamBarBg: '#14213d'},
  },
  {
    name: 'may use the old name of mentionBg',
    stored: {mentionBj: '#ABC'},
    own: {mentionBj: '#aabbcc', mentionBg: '#aabbcc'},
  },
  {
    name: 'has grounds that nothing shines through, and else the look that its transparent colours have',
    stored: {
      centerChannelBg: 'rgba(0,0,100,0)',
      centerChannelColor: '#ffffff80',
      sidebarBg: '#00000000',
      mentionHighlightBg: 'rgba(200,999,0,0.5)',
    },
    own: {
      centerChannelBg: '#000064',
      centerChannelColor: '#ffffff',
      sidebarBg: '#000000',
      mentionHighlightBg: '#647f32',
    },
  },
  {
    name: 'loses values that are no colours',
    stored: {linkColor: 7, buttonBg: null, sidebarBg: 'red', centerChannelBg: 'var(--x);html{color:red}'},
    own: {},
  },
])('a theme of the user $name', ({stored, own}) => {
  expect(setThemeDefaults(stored)).toEqual({...vesk, type: undefined, ...own});
});

test.each([
  ['white on white', {centerChannelBg: '#ffffff', centerChannelColor: '#fefefe'}, false],
  ['a sidebar of one colour', {sidebarBg: '#abc', sidebarText: 'rgb(170,187,204)'}, false],
  ['more than white on white', {centerChannelBg: '#ffffff', centerChannelColor: 'rgb(999,999,999)'}, false],
  ['a text that lets all light through', {centerChannelColor: 'rgba(0,0,0,0.05)'}, false],
  ['pale, but visible', {centerChannelBg: '#fdf6e3', centerChannelColor: '#93a1a1', sidebarBg: '#586e75'}, true],
])('a theme with %s (%j) is kept: %s', (_, stored, isKept) => {
  expect(setThemeDefaults(stored)).toEqual(isKept ? expect.objectContaining(stored) : vesk);
});
