import {getRandomValues} from 'expo-crypto';

import type {CryptoDriver} from '.';

export const driver: CryptoDriver = {fillRandomly: (bytes) => getRandomValues(bytes)};
