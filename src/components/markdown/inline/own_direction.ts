import {device} from '@/platform/device';
import {isolated} from '@/utils/text_direction';

/**
 * The props of a text that shows a name, so that the name's writing direction does not affect the words beside it. In a
 * browser `dir` is enough. The invisible marks used elsewhere would be copied with the name.
 */
export function inOwnDirection(name: string) {
  return {dir: 'auto', children: device.osName === 'Browser' ? name : isolated(name)} as const;
}
