/** A value that outlasts a reload of the page in a browser, but not the end of the app. */
export function sessionValue<Value>(name: string) {
  const storage = openSessionStorage();
  let value: Value | undefined = JSON.parse(storage?.getItem(name) ?? 'null') ?? undefined;

  return {
    get: () => value,
    set: (next: Value | undefined) => {
      value = next;
      storage?.setItem(name, JSON.stringify(next ?? null));
    },
  };
}

function openSessionStorage(): Storage | undefined {
  try {
    return globalThis.sessionStorage;
  } catch {
    // The browser refuses all storage. The app says so once it has started.
    return undefined;
  }
}
