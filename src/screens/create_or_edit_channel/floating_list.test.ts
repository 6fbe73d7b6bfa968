import {placeFloatingList} from './floating_list';

test.each([
  {name: 'below a field near the top', keyboard: 0, place: {growDown: true, position: 350, availableSpace: 440}},
  {
    name: 'above it once the keyboard takes the room',
    keyboard: 300,
    place: {growDown: false, position: 505, availableSpace: 295},
  },
])('a list floats $name', ({keyboard, place}) => {
  expect(placeFloatingList({top: 300, height: 50}, 800, keyboard)).toEqual(place);
});
