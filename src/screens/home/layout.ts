/** Team sidebar, column and header make room for each other in one movement. */
export const RESIZE = {duration: 350};
