import {getTableLayout, widthsOfWords} from './layout';

const PHONE = {isTablet: false, width: 390, height: 844};

test.each([
  {columns: 1, device: PHONE, previewWidth: 192, fullWidth: 192},
  {columns: 3, device: PHONE, previewWidth: undefined, fullWidth: 380},
  {columns: 4, device: PHONE, previewWidth: 384, fullWidth: 384},
  {columns: 4, device: {...PHONE, width: 844, height: 390}, previewWidth: undefined, fullWidth: 768},
  {columns: 6, device: PHONE, previewWidth: 384, fullWidth: 768},
  {columns: 20, device: PHONE, previewWidth: 384, fullWidth: 1920},
  {columns: 6, device: {isTablet: true, width: 1100, height: 800}, previewWidth: undefined, fullWidth: 1090},
])('$columns columns in a window $device.width wide', ({columns, device, previewWidth, fullWidth}) => {
  expect(getTableLayout(columns, device)).toMatchObject({previewWidth, fullWidth});
});

test('numbers stay whole in columns that are as wide as these, and on a phone the table then ends beyond its edge', () => {
  const widths = widthsOfWords(
    [
      ['Bến', 'Doanh thu', 'Năm nay'],
      ['Cảng Hải Phòng', '12.000.000.000', '13.500.000.000'],
    ],
    1,
  );
  expect(widths).toEqual([64, 149, 149]);
  expect(getTableLayout(3, PHONE, widths)).toMatchObject({previewWidth: 362, fullWidth: 380});
});
