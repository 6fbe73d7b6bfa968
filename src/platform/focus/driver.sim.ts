import type {FocusDriver} from '.';

export const driver: FocusDriver = {
  guideFocus: () => undefined,
  holdFocus: () => undefined,
  enterPanel: () => {},
  isOnControlByKeys: () => true,
  noteFocus: () => () => {},
  sayPage: () => {},
};
