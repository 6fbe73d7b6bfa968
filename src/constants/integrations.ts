/** The kinds of text field that a dialog may ask for. */
export const VALID_TYPES: ReadonlySet<string> = new Set([
  'input',
  'textarea',
  'number',
  'email',
  'tel',
  'url',
  'password',
]);
