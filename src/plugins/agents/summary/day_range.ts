/** From the first second of one calendar day to the last of another, as the device's calendar shows them. */
export function rangeOfDays(first: Date, last: Date): {since: string; until: string} {
  const inUTC = (day: Date, ...time: [number, number, number]) =>
    new Date(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), ...time)).toISOString();
  return {since: inUTC(first, 0, 0, 0), until: inUTC(last, 23, 59, 59)};
}
