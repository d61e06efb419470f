import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { createContext, runInContext } from 'node:vm';
import { makeCrossing } from '../engine/crossing.ts';
import { weakenEngine } from '../engine/weakenEngine.ts';
import { type Host, type Members, makeModule, silent } from '../natives/host.ts';
import type { PhoneGlobal } from '../phone.types.ts';
import { packersOf, packShareable, packSynchronizable, parcelOf, type Synchronizable, wrap } from './parcels.ts';

/*
 * Animations and gestures may run in an engine of their own, on the UI thread: Worklets takes functions there, each
 * with a copy of what it uses, and Reanimated lets them move what is seen. What can't be taken there on a phone must
 * not work in a journey either. So this is such an engine, with the library's own code in it.
 */

/** Worklets' numbers of the two engines. */
const KIND = { application: 1, drawing: 2 };
const FRAME_MS = 16;

type Worklet = (...args: unknown[]) => unknown;

const resources = join(
  dirname(createRequire(import.meta.url).resolve('react-native-worklets/package.json')),
  'Common/cpp/worklets/Resources',
);
/** The code that Worklets runs first in each engine. It stands as a text in the native sources. */
const UNPACKERS = [
  'ValueUnpacker',
  'SynchronizableUnpacker',
  'ShareableHostUnpacker',
  'ShareableGuestUnpacker',
  'CustomSerializableUnpacker',
].map((name) => {
  const [, code] =
    /R"DELIMITER__\(([\s\S]*)\)DELIMITER__"/.exec(readFileSync(join(resources, `${name}.cpp`), 'utf8')) ?? [];
  if (!code) throw new Error(`Worklets keeps its ${name} elsewhere now`);
  return code;
});

/** The native functions of Worklets, which both engines have. */
const makeProxy = (host: Host, engine: PhoneGlobal, drawing: PhoneGlobal): Members => {
  const workletIn = (worklet: unknown) => parcelOf(worklet).unpack(drawing) as Worklet;
  const runSync = (worklet: unknown) => parcelOf(workletIn(worklet)()).unpack(engine);
  const schedule = (worklet: unknown) => void setImmediate(host.guard(() => workletIn(worklet)()));
  const synchronizableOf = (wrapped: unknown) => parcelOf(wrapped) as Synchronizable;
  return {
    ...packersOf(engine),
    runOnUISync: runSync,
    runOnRuntimeSyncWithId: (_id: number, worklet: unknown) => runSync(worklet),
    scheduleOnUI: schedule,
    scheduleOnRuntimeWithId: (_id: number, worklet: unknown) => schedule(worklet),
    createShareable: (id: number, initial: unknown, _now: boolean, decorateHost: unknown, decorateGuest: unknown) =>
      wrap(engine, packShareable(drawing, id, parcelOf(initial), parcelOf(decorateHost), parcelOf(decorateGuest))),
    createSynchronizable: (initial: unknown) => wrap(engine, packSynchronizable(parcelOf(initial))),
    synchronizableGetDirty: (wrapped: unknown) => synchronizableOf(wrapped).value.unpack(engine),
    synchronizableGetBlocking: (wrapped: unknown) => synchronizableOf(wrapped).value.unpack(engine),
    synchronizableSetBlocking: (wrapped: unknown, value: unknown) => {
      synchronizableOf(wrapped).value = parcelOf(value);
    },
    registerCustomSerializable: (determine: unknown, pack: unknown, unpack: unknown, typeId: number) => {
      const registry = drawing.__customSerializationRegistry as unknown[];
      const [determineThere, packThere, unpackThere] = [determine, pack, unpack].map(workletIn);
      registry.push({ determine: determineThere, pack: packThere, unpack: unpackThere, typeId });
    },
    reportFatalErrorOnJS: (message: string, stack: string) => host.report(`${message}\n${stack}`),
    getStaticFeatureFlag: () => false,
    getUIRuntimeHolder: () => new engine.Object(),
    getUISchedulerHolder: () => new engine.Object(),
    ...silent('setDynamicFeatureFlag', 'synchronizableLock', 'synchronizableUnlock'),
  };
};

const makeDrawingEngine = (host: Host, setGestureState: (gesture: number, state: number) => void) => {
  const context = createContext({}, { name: 'the UI thread' });
  const drawing: PhoneGlobal = runInContext('globalThis', context);
  weakenEngine(drawing, host.system, host.timeZone);
  const packers = Object.entries(packersOf(drawing)).map(([name, pack]) => [`_${name}`, pack]);
  const call = (parcel: unknown, args: unknown) => {
    const run = parcelOf(parcel).unpack(host.global) as Worklet;
    const given = (parcelOf(args).unpack(host.global) ?? []) as unknown[];
    setImmediate(() => host.guard(run)(...given));
  };
  Object.assign(drawing, Object.fromEntries(packers), {
    global: drawing,
    __RUNTIME_KIND: KIND.drawing,
    __DEV__: false,
    _WORKLET: true,
    _UI: true,
    _IS_FABRIC: true,
    _LABEL: 'UI',
    __workletsModuleProxy: makeProxy(host, drawing, drawing),
    performance: { now: () => performance.now() },
    requestAnimationFrame: (run: (time: number) => void) =>
      void setTimeout(() => host.guard(run)(performance.now()), FRAME_MS),
    _scheduleRemoteFunctionOnJS: call,
    _scheduleHostFunctionOnJS: (run: Worklet, args: unknown) => call(wrap(drawing, { unpack: () => run }), args),
    _toString: String,
    _getAnimationTimestamp: () => performance.now(),
    _setGestureState: setGestureState,
    // Nothing is laid out that could be measured.
    _measure: () => null,
    _obtainProp: () => '',
    // Nothing that moves is drawn.
    ...silent(
      '_log',
      '_beginSection',
      '_endSection',
      '_updateProps',
      '_dispatchCommand',
      '_notifyAboutProgress',
      '_notifyAboutEnd',
    ),
  });
  for (const code of UNPACKERS) runInContext(code, context);
  return drawing;
};

/**
 * Gives the modules of Worklets and Reanimated. `tell` hands a view's event to the functions that wait for it on the
 * UI thread.
 */
export const makeAnimations = (host: Host, setGestureState: (gesture: number, state: number) => void) => {
  const drawing = makeDrawingEngine(host, setGestureState);
  const { toPhone: toDrawing } = makeCrossing(drawing);
  const handlers = new Map<number, { worklet: Worklet; event: string; view: number }>();
  let lastId = 0;

  const reanimated: Members = {
    registerEventHandler: (worklet: unknown, event: string, view: number) => {
      handlers.set(++lastId, { worklet: parcelOf(worklet).unpack(drawing) as Worklet, event, view });
      return lastId;
    },
    unregisterEventHandler: (id: number) => void handlers.delete(id),
    getStaticFeatureFlag: () => false,
    getSettledUpdates: () => [],
    subscribeForKeyboardEvents: () => 0,
    ...silent(
      'setDynamicFeatureFlag',
      'configureLayoutAnimationBatch',
      'setShouldAnimateExitingForTag',
      'markNodeAsRemovable',
      'unmarkNodeAsRemovable',
      'unsubscribeFromKeyboardEvents',
      'setViewStyle',
    ),
  };

  /** These modules exchange objects of both engines. They are made in the phone's, so that `toPhone` copies none. */
  const moduleOf = (name: string, members: Members) =>
    makeModule(host, name, Object.assign(new host.global.Object(), members));

  const modules: Record<string, Members> = {
    WorkletsModule: {
      installTurboModule: () => {
        host.global.__workletsModuleProxy = moduleOf('Worklets', makeProxy(host, host.global, drawing));
        return true;
      },
    },
    ReanimatedModule: {
      installTurboModule: () => {
        host.global._REANIMATED_IS_REDUCED_MOTION = false;
        host.global.__reanimatedModuleProxy = moduleOf('Reanimated', reanimated);
        return true;
      },
    },
  };

  return {
    modules,
    tell: (view: number, event: string, payload: object) => {
      for (const { worklet, event: wanted, view: owner } of [...handlers.values()])
        if (owner === view && wanted === event)
          host.guard(worklet)(performance.now(), toDrawing({ ...payload, eventName: event }));
    },
  };
};
