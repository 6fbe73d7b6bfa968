/** Replaces the toolkit's own way to copy props, which is meant for old browsers and wastes memory at each view. */
export default Object.assign;
