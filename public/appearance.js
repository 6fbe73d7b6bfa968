// Gives the page the look of the app's theme before the app has started: see `src/platform/device/appearance.ts`.
document.documentElement.dataset.appearance = localStorage.getItem('appearance') ?? '';
