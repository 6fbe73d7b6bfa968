/** For the toolkit, whose own copying is written for old browsers and leaves several lists behind for each view. */
export default Object.assign;
