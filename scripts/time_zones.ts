// Writes the table of time zones from the package moment-timezone. Run it after raising that package:
//   node --import tsx scripts/time_zones.ts
import {writeFileSync} from 'node:fs';
import {join} from 'node:path';

// The whole history of all zones would be an eighth of the app's script. After 2030, summer times need newer data.
import moment from 'moment-timezone/builds/moment-timezone-with-data-1970-2030';

type Library = {_names: Record<string, string>; _links: Record<string, string>; _zones: Record<string, string>};

const {_names: names, _links: links, _zones: zones} = moment.tz as unknown as Library;

const namesByOffsets = new Map<string, string[]>();
for (const [key, name] of Object.entries(names)) {
  const packed = zones[key] ?? zones[links[key]];
  const offsets = packed.slice(packed.indexOf('|'));
  namesByOffsets.set(offsets, [...(namesByOffsets.get(offsets) ?? []), name.toLowerCase()]);
}

const lines = [...namesByOffsets].map(([offsets, same]) => `:${same.join(':')}:${offsets}`);
writeFileSync(
  join(__dirname, '../src/platform/time/zone_lines.ts'),
  `// Written by scripts/time_zones.ts: the names of each zone, and its offsets as the date library packs them.
export const ZONE_LINES = \`
${lines.join('\n')}
\`;
`,
);
