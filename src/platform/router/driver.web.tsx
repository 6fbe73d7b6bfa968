import {ExpoRoot, useIsFocused} from 'expo-router';
import {ctx} from 'expo-router/_ctx';
import {useEffect, useState} from 'react';

import type {RouterDriver} from '.';
import {layBeside} from './beside';
import {hooks} from './expo_router';
import {makeBackTheBackKey} from './history';

export const driver: RouterDriver = {...hooks, RouterRoot, screensSlide: false, usePageTitle, usePageCount, layBeside};

const APP_NAME = document.title;

let pageTitle = '';
let pageCount = 0;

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

function usePageTitle(title: string | undefined) {
  const isOnTop = useIsFocused();
  useEffect(() => {
    if (isOnTop && title !== undefined) {
      pageTitle = title;
      showTitle();
    }
  }, [isOnTop, title]);
}

function usePageCount(count: number) {
  useEffect(() => {
    pageCount = count;
    showTitle();
    return () => {
      pageCount = 0;
      showTitle();
    };
  }, [count]);
}

function showTitle() {
  const name = pageTitle ? `${pageTitle} - ${APP_NAME}` : APP_NAME;
  document.title = pageCount > 0 ? `(${pageCount}) ${name}` : name;
}
