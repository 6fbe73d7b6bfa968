import {urlSafeBase64Encode} from './ids';

test('the encoding that names stored files stays as it is', () => {
  expect(urlSafeBase64Encode('https://chät.example/?a>')).toBe(
    Buffer.from('https://chät.example/?a>').toString('base64url'),
  );
});
