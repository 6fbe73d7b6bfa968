/** The runs in which the user takes part. */
// Not built yet.
export function ParticipantTactoras(_props: {isTabletView?: boolean}) {
  return null;
}
