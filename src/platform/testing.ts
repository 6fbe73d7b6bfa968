/*
 * Gathers the controls of the simulated drivers into one object, `testDevice`, through which a
 * test sets up and inspects the device. Each control changes the state of its own driver module,
 * so all tests in one module registry share it. That is why every control must have a `reset`:
 * `testDevice.reset` goes through them all.
 */
import {control as alerts} from './alerts/driver.sim';
import {control as announcer} from './announcer/driver.sim';
import {control as appState, focusControl as windowFocus} from './app_state/driver.sim';
import {control as backButton} from './back_button/driver.sim';
import {control as calls} from './calls/control';
import {control as clipboard} from './clipboard/driver.sim';
import {control as device} from './device/driver.sim';
import {control as gates} from './device_gates/driver.sim';
import {control as documents} from './documents/driver.sim';
import {control as files} from './files/driver.sim';
import {control as pictures} from './images/driver.sim';
import {control as keyboard} from './keyboard/driver.sim';
import {control as links} from './links/driver.sim';
import {control as lists} from './lists/driver.sim';
import {control as locale} from './locale/driver.sim';
import {control as logs} from './logs/driver.sim';
import {control as ringtones} from './media/driver.sim';
import {control as network} from './network/driver.sim';
import {control as notifications} from './notifications/driver.sim';
import {control as permissions} from './permissions/driver.sim';
import {control as pickers} from './pickers/driver.sim';
import {control as router} from './router/driver.sim';
import {control as runtime} from './runtime/driver.sim';
import {control as secureStorage} from './secure_storage/driver.sim';
import {control as share} from './share_entry/driver.sim';
import {control as review} from './store_review/driver.sim';

/**
 * Both controls bring a `reset`, and in a spread the later one would replace the earlier. The own
 * `reset` comes last and calls both, so neither the device's state nor the locale's is left over.
 */
const facts = {...device, ...locale, reset: () => resetAll([device, locale])};

/**
 * A control that is missing here is also missing from the common reset.
 */
const controls = {
  alerts,
  announcer,
  appState,
  backButton,
  calls,
  clipboard,
  documents,
  facts,
  files,
  gates,
  keyboard,
  links,
  lists,
  logs,
  network,
  notifications,
  permissions,
  pickers,
  pictures,
  review,
  ringtones,
  router,
  runtime,
  secureStorage,
  share,
  windowFocus,
};

/** The simulated device as a test sees it. Between tests, `reset` makes it new; who listens to it goes on listening. */
export const testDevice = {...controls, reset: () => resetAll(Object.values(controls))};

/**
 * Calls `reset` on the control itself, so one that uses `this` works too.
 */
function resetAll(all: {reset(): void}[]) {
  all.forEach((control) => control.reset());
}
