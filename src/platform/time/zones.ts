import moment, {type MomentZone} from 'moment-timezone/moment-timezone';

import {ZONE_LINES} from './zone_lines';

/** The date library knows a zone from the first time on that it is asked for here. */
export function findZone(name: string): MomentZone | null {
  return moment.tz.zone(name) ?? (name ? addZone(name) : null);
}

function addZone(name: string): MomentZone | null {
  const line = ZONE_LINES.split('\n').find((zone) => zone.includes(`:${name.toLowerCase()}:`));
  if (line) {
    moment.tz.add(name + line.slice(line.indexOf('|')));
  }
  return moment.tz.zone(name);
}
