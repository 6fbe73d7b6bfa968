type Props = {runId: string; isReadOnly: boolean};

/** What the run's people have to fill in besides its tasks. Draws nothing for a run without such fields. */
// Not built yet.
export function PropertyFieldsList(_props: Props) {
  return null;
}
