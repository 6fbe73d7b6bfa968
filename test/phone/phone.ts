import {readFileSync} from 'node:fs';
import {Script} from 'node:vm';

import {DEVICE, SHARE_LINK} from './device';
import {createEngine, type Run} from './engine';
import {createExpo} from './expo';
import {createSockets, ExpoFetchModule} from './network';
import type {OtherApps} from './other_apps';
import {createNativeModules} from './react_native';
import {createStorage} from './storage';
import {createViews} from './views';

type Callable = Record<string, Run>;

const bundle = new Script(readFileSync(String(process.env.PHONE_SCRIPT), 'utf8'), {filename: 'app.js'});

export type App = ReturnType<typeof startApp>;

/** What has started the app: a tap on a notice, or a link. */
export type Launch = {tap?: object; link?: string};

/** One run of the app, from its start until the system ends it. What it keeps lies in the folder `home`. */
export function startApp(home: string, otherApps: OtherApps, {tap, link}: Launch = {}) {
  const engine = createEngine();
  const {give, globals, later} = engine;
  const {errors} = engine.life;
  const callable = new Map<string, () => Callable>();
  const emit = (name: string, payload: unknown) =>
    void later(() => callable.get('RCTDeviceEventEmitter')?.().emit(name, give(payload)));
  const storage = createStorage(home);
  const sockets = createSockets(emit);
  const views = createViews(engine);
  const alerts: object[] = [];
  const presentations: object[] = [];

  const nativeModule = createNativeModules(engine, {
    DialogManagerAndroid: {showAlert: (alert: object) => void alerts.push(alert)},
    IntentAndroid: {getInitialURL: async () => link ?? null},
    WebSocketModule: sockets.module,
  });
  const fromOthers = otherApps.modules();
  Object.assign(globals, {
    performance: {now: () => performance.now()},
    nativePerformanceNow: () => performance.now(),
    nativeFabricUIManager: views.manager,
    expo: createExpo(engine, {
      ...DEVICE,
      ...storage.modules,
      ExpoFetchModule,
      ...fromOthers,
      DeviceBridge: {...fromOthers.DeviceBridge, readTurnedList: views.readTurnedList},
      ExpoNotificationsEmitter: {getLastNotificationResponse: () => tap ?? null},
      ExpoNotificationsHandlerModule: {
        handleNotificationAsync: (_id: string, presentation: object) => void presentations.push(presentation),
      },
    }),
    RN$Bridgeless: true,
    RN$LegacyInterop_UIManager_getConstants: () => ({}),
    RN$LegacyInterop_UIManager_getConstantsForViewManager: () => ({}),
    RN$registerCallableModule: (name: string, get: () => Callable) => callable.set(name, get),
    // The app's own log ends here too, and a line in it need not be a fault.
    RN$handleException: (error: Error) => error.name !== 'console.error' && errors.push(error),
    __turboModuleProxy: nativeModule,
    nativeModuleProxy: new Proxy({}, {get: (_none, name) => nativeModule(String(name))}),
  });
  engine.run(bundle);
  if (errors.length > 0) {
    throw errors[0];
  }
  callable
    .get('AppRegistry')?.()
    .runApplication('main', give({rootTag: 1, initialProps: {}, fabric: true}));

  return {
    views,
    emit,
    alerts,
    errors,
    globals,
    /** How the app wants the notices shown that came while it was open. */
    presentations,
    fillStorage: storage.fill,
    /** After another app has shared something. */
    openShare: () => emit('url', {url: SHARE_LINK}),
    call: (name: string, args: unknown[]) => (globals.testApp as Callable)[name](...args.map(give)),
    end() {
      engine.stop();
      sockets.close();
      storage.close();
    },
  };
}
