import {localAction} from '@/actions/frame';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {getUntoldReads} from '@/database/queries/system';
import type {UntoldRead} from '@/database/queries/system_value';
import {inOrder} from '@/utils/in_order';

import {setSystemValue} from './system';

const inTurn = inOrder();

/** Replaces what is noted of the same channel or thread. */
export function noteUntoldRead(serverUrl: string, read: UntoldRead) {
  return changeUntoldReads(serverUrl, [read.id], [read]);
}

export function forgetUntoldReads(serverUrl: string, ids: readonly string[]) {
  return changeUntoldReads(serverUrl, ids, []);
}

function changeUntoldReads(serverUrl: string, ids: readonly string[], added: readonly UntoldRead[]) {
  return inTurn([serverUrl], () =>
    localAction('changeUntoldReads', serverUrl, async ({database}) => {
      const stored = await getUntoldReads(database);
      const others = stored.filter(({id}) => !ids.includes(id));
      const isChanged = others.length < stored.length || added.length > 0;
      return isChanged ? setSystemValue(serverUrl, SYSTEM_IDENTIFIERS.UNTOLD_READS, [...others, ...added]) : {};
    }),
  );
}
