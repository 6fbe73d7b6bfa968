import {BackHandler} from 'react-native';

import type {BackButtonDriver} from '.';

export const driver: BackButtonDriver = {
  onBack: (listener) => BackHandler.addEventListener('hardwareBackPress', () => listener()),
};
