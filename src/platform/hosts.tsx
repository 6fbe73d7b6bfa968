import {useEffect} from 'react';

import {AlertsHost} from './alerts';
import {prepareAnnouncer} from './announcer';
import {BlurCover} from './device_gates';
import {DocumentsHost} from './documents';
import {guideFocus} from './focus';
import {nameIcons} from './tooltips';

/** Draws what a phone's system would show by itself. Mounted once, above the routes and the share entry alike. */
export function PlatformHosts() {
  useEffect(() => prepareAnnouncer(), []);
  useEffect(() => guideFocus(), []);
  useEffect(() => nameIcons(), []);
  return (
    <>
      <DocumentsHost />
      <BlurCover />
      <AlertsHost />
    </>
  );
}
