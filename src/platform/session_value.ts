/**
 * A setting of the simulated device that the app asks for at its start.
 * In a browser it waits in the session storage for the next load of the page.
 */
export function sessionValue<Value>(name: string) {
  const key = `simulated device: ${name}`;
  const storage: Storage | undefined = globalThis.sessionStorage;
  let value: Value | undefined = JSON.parse(storage?.getItem(key) ?? 'null') ?? undefined;

  return {
    get: () => value,
    set: (next: Value | undefined) => {
      value = next;
      storage?.setItem(key, JSON.stringify(next ?? null));
    },
  };
}
