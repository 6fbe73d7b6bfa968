type Described = {errorText?: string; errorId?: string};

/**
 * Props for a field, by which a screen reader tells the error under it. Android ignores them, and its types lack them.
 */
export function describedBy({errorText, errorId}: Described): object {
  return errorText ? {'aria-describedby': errorId} : {};
}
