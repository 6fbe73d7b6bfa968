import type {CryptoDriver} from '.';

export const driver: CryptoDriver = {fillRandomly: (bytes) => crypto.getRandomValues(bytes)};
