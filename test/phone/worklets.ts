import {runInContext} from 'node:vm';

import {createEngine, type Engine, type Run} from './engine';

/** Makes a copy of a shared value in an engine. */
type Recipe = (engine: Engine) => unknown;
type Functions = Record<string, Run>;

/**
 * The phone's second engine, which runs the worklets, and the functions that connect both. As in Common/cpp of
 * react-native-worklets, values are copied, so what cannot be copied fails here too.
 */
export function createWorklets(main: Engine): Functions {
  const ui = createEngine(main.life);
  const recipes = new WeakMap<object, Recipe>();

  function recipeOf(handle: unknown): Recipe {
    const recipe = handle === undefined ? () => undefined : recipes.get(handle as object);
    if (!recipe) {
      throw new Error(`A worklet uses what was not made to be shared: ${String(handle)}`);
    }
    return recipe;
  }

  function createDoor(engine: Engine): Functions {
    function share(recipe: Recipe, handle: object = engine.own.Object()): object {
      recipes.set(handle, recipe);
      return handle;
    }
    const shareValue = (value: unknown) => share(() => value);
    const unpack = ({globals}: Engine, kind: string, ...args: unknown[]) =>
      (globals[`__${kind}Unpacker`] as Run)(...args);

    function listOf(items: unknown): (target: Engine) => unknown[] {
      const parts = Array.from(items as unknown[], recipeOf);
      return (target) => parts.map((recipe) => recipe(target));
    }
    function objectOf(source: unknown): Recipe {
      const names = Object.keys(source as object);
      const values = listOf(Object.values(source as object));
      return (target) => target.own.Object.fromEntries(values(target).map((value, index) => [names[index], value]));
    }

    const runOnUi = (worklet: unknown) => recipeOf((recipeOf(worklet)(ui) as Run)())(engine);

    const door: Functions = {
      // Every third value is code. The two after it are its place in the library and a map of its source.
      loadUnpackers: (...codes) =>
        codes
          .filter((_code, index) => index % 3 === 0)
          .forEach((code) => runInContext(`(${String(code)})()`, ui.globals)),
      getStaticFeatureFlag: () => false,
      setDynamicFeatureFlag() {},
      getUIRuntimeHolder: () => ({}),
      getUISchedulerHolder: () => ({}),

      createSerializableArray(items) {
        const list = listOf(items);
        return share((target) => target.own.Array.from(list(target)));
      },
      createSerializableBoolean: shareValue,
      createSerializableHostObject: shareValue,
      createSerializableInitializer(source) {
        const recipe = objectOf(source);
        const made = new Map<Engine, unknown>();
        return share((target) => {
          made.set(target, made.get(target) ?? unpack(target, 'value', recipe(target), 'Handle'));
          return made.get(target);
        });
      },
      createSerializableLEGACY(source) {
        const has = (name: string) => name in (source as object);
        const kind = has('__init') ? 'Initializer' : has('__workletHash') ? 'Worklet' : 'Object';
        return door[`createSerializable${kind}`](source);
      },
      createSerializableNonWorkletFunction(run, name) {
        const recipe: Recipe = (target) =>
          target === engine ? run : share(recipe, unpack(target, 'remoteFunction', name) as object);
        return share(recipe);
      },
      createSerializableNull: () => shareValue(null),
      createSerializableNumber: shareValue,
      createSerializableObject: (source) => share(objectOf(source)),
      createSerializableRegExp: (...args) => share(({own}) => new own.RegExp(...(args as [string, string]))),
      createSerializableSet(items) {
        const list = listOf(items);
        return share((target) => new target.own.Set(list(target)));
      },
      createSerializableString: shareValue,
      createSerializableUndefined: () => shareValue(undefined),
      createSerializableWorklet(source) {
        const recipe = objectOf(source);
        return share((target) => unpack(target, 'value', recipe(target), 'Worklet'));
      },
      createShareable(id, initial, _isUrgent, decorateHost, decorateGuest) {
        const [first, forHost, forGuest] = [initial, decorateHost, decorateGuest].map(recipeOf);
        let host: unknown;
        const recipe: Recipe = (target) => {
          if (target !== ui) {
            return unpack(target, 'shareableGuest', id, share(recipe), forGuest(target));
          }
          host ??= unpack(ui, 'shareableHost', first(ui), forHost(ui));
          return host;
        };
        return share(recipe);
      },

      scheduleOnUI(worklets) {
        const run = recipeOf(worklets);
        ui.later(() => {
          (run(ui) as Run[]).forEach((worklet) => worklet());
          (ui.globals.__callMicrotasks as Run | undefined)?.();
        });
      },
      runOnUISync: runOnUi,
      // Shared values live in the second engine, so it is the only one that is ever asked.
      runOnRuntimeSyncWithId: (_id, worklet) => runOnUi(worklet),
      scheduleOnRN(run, args) {
        const [call, given] = [run, args].map(recipeOf);
        main.later(() => (call(main) as Run)(...((given(main) as unknown[]) ?? [])));
      },
    };
    return engine.expose(door);
  }

  const door = createDoor(ui);
  Object.assign(ui.globals, {
    global: ui.globals,
    _WORKLET: true,
    __RUNTIME_KIND: 2,
    __RUNTIME_NAME: 'UI',
    __DEV__: false,
    __workletsModuleProxy: door,
    __nativeRequestAnimationFrame: ui.globals.requestAnimationFrame,
    _getAnimationTimestamp: () => performance.now(),
    _dispatchCommand() {},
    _updateProps() {},
    _maybeFlushUIUpdatesQueue() {},
    ...Object.fromEntries(Object.entries(door).map(([name, run]) => [`_${name}`, run])),
  });
  return createDoor(main);
}
