import type {KeyCommand} from '.';
import {Emitter} from '../events';
import type {Subscription} from '../types';

const commands = new Emitter<{key: [KeyCommand]}>();

export function onKeyCommand(listener: (key: KeyCommand) => void): Subscription {
  return commands.on('key', listener);
}

export function giveKeyCommand(key: KeyCommand): void {
  commands.emit('key', key);
}
