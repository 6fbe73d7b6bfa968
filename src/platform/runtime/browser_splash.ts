/** The splash stands in public/index.html, so that it shows before any code has arrived. */
export function hideSplash(): void {
  document.getElementById('splash')?.classList.add('over');
}
