import {base64url, sha256, uuidV4} from '.';

test('the challenge of the example in RFC 7636 comes out', () => {
  const verifier = new TextEncoder().encode('dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk');
  expect(base64url(sha256(verifier))).toBe('E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM');
});

test('UUIDs are of version 4, and differ', () => {
  const ids = new Set(Array.from({length: 50}, uuidV4));
  expect(ids.size).toBe(50);
  ids.forEach((id) => expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/));
});
