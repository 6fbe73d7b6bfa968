import {randomUUID} from 'node:crypto';

/** 26 lower-case letters or digits, as links to posts require. Without the letter in front, some read as numbers. */
export function newId(): string {
  return `p${randomHex()}`.slice(0, 26);
}

/** 64 lower-case letters or digits, as sign-in links require. */
export function newToken(): string {
  return randomHex() + randomHex();
}

function randomHex(): string {
  return randomUUID().replaceAll('-', '');
}
