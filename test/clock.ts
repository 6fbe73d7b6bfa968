/** Stops time and timers until the test moves them on. Real sockets and databases go on working. */
export function stopClock(): void {
  const present = performance.now();
  jest.useFakeTimers({doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask']});
  // Else it would begin anew, and what has happened so far would lie in the future.
  const now = performance.now.bind(performance);
  performance.now = () => present + now();
}
