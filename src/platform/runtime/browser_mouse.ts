/** The toolkit ignores the press of any button but the first, and then warns of a release that had no press. */
export function hideOtherButtonsFromToolkit(): void {
  document.documentElement.addEventListener('mouseup', (event) => event.button !== 0 && event.stopPropagation());
}
