import {calculateDimensions} from './images';

test.each<[string, Parameters<typeof calculateDimensions>, number[]]>([
  ['without a size stays without', [0, 100, 300], [0, 0]],
  ['that is too wide shrinks', [300, 600, 300], [150, 300]],
  ['that is too narrow grows', [20, 10, 300], [96, 48]],
  ['that is too low grows where there is room', [24, 100, 300], [48, 200]],
  ['that is too low stays where there is none', [10, 200, 300], [10, 200]],
  ['that is too tall is capped', [700, 200, 300], [350, 100]],
  ['is capped by a taller viewport instead', [1000, 200, 300, 500], [500, 100]],
  ['that lies fills the width', [50, 100, 400, 800, {matchViewPort: true}], [200, 400]],
  ['that stands fills the height', [100, 25, 400, 800, {matchViewPort: true}], [800, 200]],
  ['that stands never fills more than the width', [100, 80, 400, 800, {matchViewPort: true}], [500, 400]],
])('a picture %s', (_, inputs, [height, width]) => {
  expect(calculateDimensions(...inputs)).toEqual({height, width});
});
