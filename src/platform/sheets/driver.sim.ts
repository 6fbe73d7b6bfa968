import type {SheetsDriver} from '.';

export const driver: SheetsDriver = {adaptSheet: () => undefined, pressedPlace: () => undefined};
