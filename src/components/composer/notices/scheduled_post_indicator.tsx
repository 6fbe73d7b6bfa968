// Not built yet.
export function ScheduledPostIndicator(_props: {scheduledPostCount: number; isThread?: boolean}) {
  return null;
}
