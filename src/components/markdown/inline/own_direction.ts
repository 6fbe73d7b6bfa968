import {device} from '@/platform/device';
import {isolated} from '@/utils/text_direction';

/**
 * What a text takes to show a name whose direction must not affect the words beside it. In a browser the attribute is
 * enough, and the marks, which nobody sees, would be copied with the name.
 */
export function inOwnDirection(name: string) {
  return {dir: 'auto', children: device.osName === 'Browser' ? name : isolated(name)} as const;
}
