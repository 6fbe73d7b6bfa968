import {randomFillSync} from 'node:crypto';

import type {CryptoDriver} from '.';

export const driver: CryptoDriver = {fillRandomly: (bytes) => randomFillSync(bytes)};
