import {computeS256CodeChallenge, createChallenge} from './pkce';

test('the verifier of the example in RFC 7636 gives its challenge', () => {
  expect(computeS256CodeChallenge('dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk')).toBe(
    'E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM',
  );
});

test('every challenge is fresh, with a verifier that the RFC allows', () => {
  const [one, other] = [createChallenge(), createChallenge()];
  expect(one.codeVerifier).toMatch(/^[\w.~-]{43,128}$/);
  expect(new Set([...Object.values(one), ...Object.values(other)]).size).toBe(6);
});
