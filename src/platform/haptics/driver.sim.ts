import type {HapticKind, HapticsDriver} from '.';

let felt: HapticKind[] = [];

export const driver: HapticsDriver = {haptic: (kind) => felt.push(kind)};

export const control = {
  haptics: () => felt,
  reset() {
    felt = [];
  },
};
