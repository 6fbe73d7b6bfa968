import moment, {type MomentZone} from 'moment-timezone/moment-timezone';

import {ZONE_LINES} from './zone_lines';

/** The date library knows a zone from the first time on that it is asked for here. */
export function findZone(name: string): MomentZone | null {
  return moment.tz.zone(name) ?? (name ? addZone(name) : null);
}

function addZone(name: string): MomentZone | null {
  const place = ZONE_LINES.indexOf(`:${name.toLowerCase()}:`);
  if (place >= 0) {
    moment.tz.add(name + ZONE_LINES.slice(ZONE_LINES.indexOf('|', place), ZONE_LINES.indexOf('\n', place)));
  }
  return moment.tz.zone(name);
}
