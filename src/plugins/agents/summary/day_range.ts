/** From the first second of the first day to the last second of the last one, by the device's calendar. */
export function rangeOfDays(first: Date, last: Date): {since: string; until: string} {
  const inUTC = (day: Date, ...time: [number, number, number]) =>
    new Date(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), ...time)).toISOString();
  return {since: inUTC(first, 0, 0, 0), until: inUTC(last, 23, 59, 59)};
}
