import {readFileSync} from 'node:fs';
import {setTimeout} from 'node:timers/promises';
import {Script} from 'node:vm';

import {createAlerts} from './alerts';
import {DEVICE, SHARE_LINK} from './device';
import {createEngine, type Run} from './engine';
import {createExpo} from './expo';
import {createLock} from './lock';
import {createSockets, ExpoFetchModule} from './network';
import type {Notices} from './notices';
import type {OtherApps} from './other_apps';
import {appStateOf, createNativeModules} from './react_native';
import {createSounds} from './sounds';
import {createStorage} from './storage';
import {createViews} from './views';

type Callable = Record<string, Run>;

const bundle = new Script(readFileSync(String(process.env.PHONE_SCRIPT), 'utf8'), {filename: 'app.js'});

export type App = ReturnType<typeof startApp>;

/**
 * How the app was started. Its window keeps the newest `link`, as scripts/android/project.cjs has it do. `isAlone`
 * means that the system has started its script for a push, with nothing on screen.
 */
export type Launch = {link?: string; isAlone?: boolean};

/**
 * One run of the app, until the system ends it. It keeps its files in `home`. If `isAlone`, it draws only after `open`.
 */
export function startApp(home: string, otherApps: OtherApps, notices: Notices, {link, isAlone = false}: Launch = {}) {
  const engine = createEngine();
  const {give, globals, later} = engine;
  const {errors} = engine.life;
  const callable = new Map<string, () => Callable>();
  const emit = (name: string, payload: unknown) =>
    void later(() => callable.get('RCTDeviceEventEmitter')?.().emit(name, give(payload)));
  const storage = createStorage(home);
  const sockets = createSockets(emit);
  const views = createViews(engine);
  const fromOthers = otherApps.modules();
  const sounds = createSounds();
  let isInFront = !isAlone;
  let linkOfWindow = link;
  const alerts = createAlerts(() => isInFront);
  const {lock, module: lockModule} = createLock(() => isInFront);
  const call: {isHeard?: boolean} = {};
  let hasKeyboard = false;

  const nativeModule = createNativeModules(engine, () => isInFront, {
    DialogManagerAndroid: alerts.module,
    IntentAndroid: {getInitialURL: async () => linkOfWindow ?? null},
    WebSocketModule: sockets.module,
  });
  Object.assign(globals, {
    performance: {now: () => performance.now()},
    nativePerformanceNow: () => performance.now(),
    nativeFabricUIManager: views.manager,
    expo: createExpo(engine, {
      ...DEVICE,
      ...storage.modules,
      ExpoAudio: {AudioPlayer: sounds.AudioPlayer},
      ExpoFetchModule,
      // As in ExpoImageModule.kt: without a window this does nothing.
      ExpoImage: {clearDiskCache: () => window > 0 && storage.clearPictures()},
      ExpoLocalAuthentication: lockModule,
      ...fromOthers,
      ...notices.modules(),
      DeviceBridge: {
        ...fromOthers.DeviceBridge,
        readTurnedList: views.readTurnedList,
        setNoticeTexts: notices.setTexts,
        forgetLink: () => void (linkOfWindow = undefined),
        // Android decides at each start of the service whether it may use the microphone behind other apps.
        startCallService: () => void (call.isHeard = isInFront),
        stopCallService: () => void (call.isHeard = undefined),
      },
    }),
    RN$Bridgeless: true,
    RN$LegacyInterop_UIManager_getConstants: () => ({}),
    RN$LegacyInterop_UIManager_getConstantsForViewManager: () => ({}),
    RN$registerCallableModule: (name: string, get: () => Callable) => callable.set(name, get),
    // Lines that the app logs as errors come here too, and need not be faults.
    RN$handleException: (error: Error) => error.name !== 'console.error' && errors.push(error),
    __turboModuleProxy: nativeModule,
    nativeModuleProxy: new Proxy({}, {get: (_none, name) => nativeModule(String(name))}),
  });
  // As in JavaTimerManager.kt.
  engine.life.isStill = () => !isInFront && !notices.isBusy();
  engine.run(bundle);
  if (errors.length > 0) {
    throw errors[0];
  }
  const {modules} = globals.expo as ReturnType<typeof createExpo>;
  const tellToken = (devicePushToken: string) =>
    void later(() => modules.ExpoPushTokenManager.emit('onDevicePushToken', give({devicePushToken})));
  notices.connect({isInFront: () => isInFront, emit, tellToken, catchUp: engine.catchUp});

  let window = 0;
  function draw() {
    window++;
    callable
      .get('AppRegistry')?.()
      .runApplication('main', give({rootTag: window, initialProps: {}, fabric: true}));
  }
  function setInFront(value: boolean) {
    isInFront = value;
    emit('appStateDidChange', {app_state: appStateOf(value)});
    emit('appStateFocusChange', value);
    engine.catchUp();
  }
  if (!isAlone) {
    draw();
  }

  return {
    views,
    emit,
    /** The open alert, if there is one. */
    alerts: alerts.open,
    pressInAlert: alerts.press,
    errors,
    globals,
    lock,
    /** The sounds that can be heard. */
    sounds: sounds.heard,
    /** Lets our own native module tell of something. */
    tell: (event: string, payload: object) => views.tellInTurn(() => modules.DeviceBridge.emit(event, give(payload))),
    /** Whether the microphone of a call works behind other apps. Undefined without a call. */
    isHeard: () => call.isHeard,
    /** The link that scripts get which start anew in the same window. */
    link: () => linkOfWindow,
    fillStorage: storage.fill,
    openKeyboard() {
      hasKeyboard = true;
      emit('KeyboardController::keyboardWillShow', {height: 300});
      emit('keyboardDidShow', {endCoordinates: {height: 300}});
    },
    /** The user goes to another app, and comes back. The keyboard goes meanwhile, which only React Native notices. */
    leave: () => setInFront(false),
    comeBack() {
      setInFront(true);
      if (hasKeyboard) {
        hasKeyboard = false;
        emit('keyboardDidHide', {endCoordinates: {height: 0}});
      }
    },
    /** The user opens the app while it runs for a push. */
    open() {
      setInFront(true);
      draw();
    },
    /** The system makes the window anew. The old one ends later, as in ReactActivityDelegateWrapper.kt. */
    async remakeWindow(overlapMs: number) {
      const old = window;
      draw();
      await setTimeout(overlapMs);
      views.close(old);
      (globals as Callable).RN$stopSurface(old);
    },
    /** The system opens the app because another one has shared something. */
    openShare: () => emit('url', {url: SHARE_LINK}),
    call: (name: string, args: unknown[]) => (globals.testApp as Callable)[name](...args.map(give)),
    end() {
      notices.connect(undefined);
      engine.stop();
      sockets.close();
      storage.close();
    },
  };
}
