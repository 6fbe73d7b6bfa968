import type {AnnouncerDriver} from '.';

let spoken: string[] = [];

export const driver: AnnouncerDriver = {
  prepare: () => {},
  announce: (text) => spoken.push(text),
  offersActions: true,
};

export const control = {
  spoken: () => spoken,
  reset() {
    spoken = [];
  },
};
