import {isWorkletFunction} from 'react-native-worklets';

/** A plain function on the UI thread crashes Android. Browser and Node have no such thread, so their drivers check. */
export function demandWorklets(caller: string, handlers: Record<string, unknown>): void {
  for (const [name, handler] of Object.entries(handlers)) {
    if (handler && !isWorkletFunction(handler)) {
      throw new Error(`${caller}: ${name} runs on the UI thread and must begin with 'worklet'`);
    }
  }
}
