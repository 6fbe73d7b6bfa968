/** Stops time and timers until the test moves them on. Real sockets and databases go on working. */
export function stopClock(): void {
  jest.useFakeTimers({doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask']});
}
