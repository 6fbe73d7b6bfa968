/** The splash stands in public/index.html, so that it shows before any code has arrived. */
export function hideSplash(): void {
  // The splash screen's link must not be among the stops of the Tab key.
  document.getElementById('splash')?.toggleAttribute('inert', true);
}
