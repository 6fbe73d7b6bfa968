import {AlertsHost} from './alerts';

/** Draws what a phone's system would show by itself. Mounted once, above the routes and the share entry alike. */
export function PlatformHosts() {
  return (
    <>
      <AlertsHost />
    </>
  );
}
