/** Also true on an iPad. All browsers there have the engine of Safari, with its limits. */
export const isIPhone = CSS.supports('-webkit-touch-callout', 'none');
