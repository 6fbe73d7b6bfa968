import {getTableLayout, widthsOfWords} from './layout';

const PHONE = {isTablet: false, width: 390, height: 844};

test.each([
  {columns: 1, device: PHONE, previewWidth: {min: 192, max: 192}, fullWidth: 192},
  {columns: 3, device: PHONE, previewWidth: {min: 0, max: 960}, fullWidth: 380},
  {columns: 4, device: PHONE, previewWidth: {min: 384, max: 384}, fullWidth: 384},
  {columns: 4, device: {...PHONE, width: 844, height: 390}, previewWidth: {min: 0, max: 1280}, fullWidth: 768},
  {columns: 6, device: PHONE, previewWidth: {min: 384, max: 384}, fullWidth: 768},
  {columns: 20, device: PHONE, previewWidth: {min: 384, max: 384}, fullWidth: 1920},
  {columns: 6, device: {isTablet: true, width: 1100, height: 800}, previewWidth: {min: 0, max: 1920}, fullWidth: 1090},
])('$columns columns in a window $device.width wide', ({columns, device, previewWidth, fullWidth}) => {
  expect(getTableLayout(columns, device)).toMatchObject({previewWidth, fullWidth});
});

test('words and numbers stay whole, and where they do not fit the table ends beyond the edge', () => {
  const widths = widthsOfWords(
    [
      ['Wednesday', 'Doanh thu', 'Nguyễn'],
      ['Hải Phòng', '12.000.000.000', 'a'.repeat(100)],
    ],
    1,
  );
  // In the bold font of the headings, "Wednesday" takes 92 points and the number 115. The padding takes 17.
  expect(widths).toEqual([114, 138, 176]);
  expect(getTableLayout(3, PHONE, widths).previewWidth.min).toBeGreaterThan(PHONE.width);
});
