/** The screens of a call ask for each alert whenever they draw. These see to it that it shows once. */
type RecordingAlert = 'recording' | 'willBePosted' | 'error';

const due = new Set<RecordingAlert>();

/** Makes the alert due, also when it has been shown before. The two below do so for theirs. */
export function needsRecordingAlert(): void {
  due.add('recording');
}

export function needsRecordingWillBePostedAlert(): void {
  due.add('willBePosted');
}

export function needsRecordingErrorAlert(): void {
  due.add('error');
}

/** Whether the alert is to show now. It then stays away until it is needed again. */
export function takeRecordingAlert(alert: RecordingAlert): boolean {
  return due.delete(alert);
}
