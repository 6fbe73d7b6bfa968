import {ExpoRoot} from 'expo-router';
import {ctx} from 'expo-router/_ctx';
import {useState} from 'react';

import type {RouterDriver} from '.';
import {hooks} from './expo_router';
import {makeBackTheBackKey} from './history';

export const driver: RouterDriver = {...hooks, RouterRoot, screensSlide: false};

function RouterRoot() {
  const [startAddress] = useState(resetAddress);
  return <ExpoRoot context={ctx} location={startAddress} />;
}

/** A reload on an inner address would open a screen without its data: the launch decides where the app starts. */
function resetAddress() {
  makeBackTheBackKey();
  history.replaceState(null, '', '/');
  return new URL(location.href);
}
