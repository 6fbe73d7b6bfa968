import {base64url, randomBytes, sha256} from '@/platform/crypto';

/** Proves that whoever ends a sign-on is the one who began it (RFC 7636). Only the verifier is secret. */
export type Challenge = {codeVerifier: string; codeChallenge: string; state: string};

export function createChallenge(): Challenge {
  const codeVerifier = generateCodeVerifier();
  return {codeVerifier, codeChallenge: computeS256CodeChallenge(codeVerifier), state: generateState()};
}

/** Used for every sign-on in a browser, not only for SAML. */
export function createSamlChallenge(): Challenge & {method: 'S256'} {
  return {...createChallenge(), method: 'S256'};
}

export function computeS256CodeChallenge(verifier: string): string {
  return base64url(sha256(new TextEncoder().encode(verifier)));
}

function generateCodeVerifier(): string {
  return base64url(randomBytes(32));
}

function generateState(): string {
  return base64url(randomBytes(24));
}
