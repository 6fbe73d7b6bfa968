import {writeLine} from '@/utils/log';

import {Emitter} from './emitter';

function anEmitter() {
  return {emitter: new Emitter<{said: [text: string, count?: number]}>(), heard: new Array<unknown>()};
}

test('a listener that throws is logged, and the others still hear the event', () => {
  const {emitter, heard} = anEmitter();
  writeLine.fill((_level, line) => heard.push(line));
  emitter.on('said', () => {
    throw new Error('broken');
  });
  emitter.on('said', (...payload) => heard.push(payload));
  emitter.emit('said', 'hello', 2);
  expect(heard).toEqual(['A listener of said failed broken', ['hello', 2]]);
});

test('an event goes to those who listened at its moment', () => {
  const {emitter, heard} = anEmitter();
  const changing = emitter.on('said', () => {
    changing.remove();
    leaving.remove();
    emitter.on('said', (text) => heard.push(`newcomer: ${text}`));
  });
  const leaving = emitter.on('said', (text) => heard.push(`leaving: ${text}`));
  emitter.emit('said', 'one');
  emitter.emit('said', 'two');
  expect(heard).toEqual(['leaving: one', 'newcomer: two']);
});

test('a subscription ends only itself', () => {
  const {emitter, heard} = anEmitter();
  const listener = (text: string) => heard.push(text);
  emitter.on('said', listener);
  emitter.on('said', listener).remove();
  emitter.emit('said', 'one');
  expect(heard).toEqual(['one']);
});
