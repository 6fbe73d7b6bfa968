import {AccessibilityInfo} from 'react-native';

import type {AnnouncerDriver} from '.';

export const driver: AnnouncerDriver = {
  prepare: () => {},
  announce: (text) => AccessibilityInfo.announceForAccessibility(text),
  offersActions: true,
};
