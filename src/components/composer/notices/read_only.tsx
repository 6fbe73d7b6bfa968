// Not built yet.
export function ReadOnlyChannnel(_props: {testID: string}) {
  return null;
}
