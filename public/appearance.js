// Gives the page the look of the app's theme before the app has started: see `src/platform/device/appearance.ts`.
try {
  document.documentElement.dataset.appearance = localStorage.getItem('appearance') ?? '';
} catch {
  // A browser may refuse all storage. Then the page follows the system.
}
