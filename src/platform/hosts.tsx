import {AlertsHost} from './alerts';
import {BlurCover} from './device_gates';
import {DocumentsHost} from './documents';

/** Draws what a phone's system would show by itself. Mounted once, above the routes and the share entry alike. */
export function PlatformHosts() {
  return (
    <>
      <DocumentsHost />
      <BlurCover />
      <AlertsHost />
    </>
  );
}
