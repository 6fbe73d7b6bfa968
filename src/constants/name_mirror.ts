/** A record in which each value is the text of its key. */
export function nameMirror<const Name extends string>(names: readonly Name[]) {
  return Object.fromEntries(names.map((name) => [name, name])) as {readonly [Key in Name]: Key};
}
