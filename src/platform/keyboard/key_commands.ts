import type {KeyCommand} from '.';
import {createSignal} from '../signal';

export const {on: onKeyCommand, emit: giveKeyCommand} = createSignal<[KeyCommand]>('key command');
