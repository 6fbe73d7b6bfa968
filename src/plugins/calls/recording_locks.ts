/** The alerts about a recording. The state of a call may change often while one is due, but it shows only once. */
type RecordingAlert = 'recording' | 'willBePosted' | 'error';

const due = new Set<RecordingAlert>();

/** Makes the alert due, also when it has been shown before. The next two functions do the same for theirs. */
export function needsRecordingAlert(): void {
  due.add('recording');
}

export function needsRecordingWillBePostedAlert(): void {
  due.add('willBePosted');
}

export function needsRecordingErrorAlert(): void {
  due.add('error');
}

/** Whether the alert is due. After this call, it no longer is. */
export function takeRecordingAlert(alert: RecordingAlert): boolean {
  return due.delete(alert);
}
