/**
 * Sets the clock of the realm in which this runs, a page or a test, ahead by so much. Timers are as they were: so it is
 * after a device has slept, too.
 */
export function moveClock(ms: number): void {
  const before = Date;
  const now = () => before.now() + ms;
  globalThis.Date = new Proxy(before, {
    construct: (_, given: []) => (given.length > 0 ? new before(...given) : new before(now())),
    get: (_, name) => (name === 'now' ? now : Reflect.get(before, name)),
  });
}
