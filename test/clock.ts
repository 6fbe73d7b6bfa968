/** Timers and the time stand still until the test moves them on, while real sockets and databases go on working. */
export function stopClock(): void {
  jest.useFakeTimers({doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask']});
}
