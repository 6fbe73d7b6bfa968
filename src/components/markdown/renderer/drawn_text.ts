import {isValidElement, type ReactNode} from 'react';

const LETTER = /\p{L}/u;
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** The words in what a renderer has drawn. */
export function textOf(drawn: ReactNode): string {
  if (Array.isArray(drawn)) {
    return drawn.map(textOf).join('');
  }
  if (isValidElement<{children?: ReactNode}>(drawn)) {
    return textOf(drawn.props.children);
  }
  return typeof drawn === 'string' || typeof drawn === 'number' ? String(drawn) : '';
}

/** The direction of a row whose mark must stand where its text begins. The text finds its own by its first letter. */
export function directionOf(drawn: ReactNode): {direction: 'rtl'} | undefined {
  const [letter = ''] = LETTER.exec(textOf(drawn)) ?? [];
  return RIGHT_TO_LEFT.test(letter) ? {direction: 'rtl'} : undefined;
}
