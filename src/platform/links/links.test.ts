/*
 * Plays a whole sign-on on the test device and checks which delivered links the incoming listener
 * hears meanwhile and afterwards.
 */
import {testDevice} from '@/platform/testing';

import {links} from './index';

test("a sign-on's redirect is not told as an incoming link while the sign-on waits for it", async () => {
  const heard: string[] = [];
  links.onIncoming((url) => heard.push(url));
  testDevice.links.answerNextSignIn((_, redirectUrl) => {
    testDevice.links.deliver('tavrinelle://other');
    testDevice.links.deliver(`${redirectUrl}?code=1`);
    return `${redirectUrl}?code=1`;
  });

  expect(await links.signIn('https://id.test', 'auth://callback')).toEqual({url: 'auth://callback?code=1'});
  // Once the sign-on has settled, the same address counts as an ordinary link.
  testDevice.links.deliver('auth://callback?code=2');
  expect(heard).toEqual(['tavrinelle://other', 'auth://callback?code=2']);
});
