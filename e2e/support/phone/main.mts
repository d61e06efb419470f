import { readFileSync } from 'node:fs';
import { createContext, runInContext, Script } from 'node:vm';
import { makeAnimations } from './animations/makeAnimations.ts';
import { makeCrossing } from './engine/crossing.ts';
import { installHost } from './engine/installHost.ts';
import { weakenEngine } from './engine/weakenEngine.ts';
import { databaseModules } from './natives/database.ts';
import { expoModules } from './natives/expo.ts';
import { makeExpo } from './natives/expoCore.ts';
import { makeGestures } from './natives/gestures.ts';
import { type Host, type Members, makeModule, silent } from './natives/host.ts';
import { keyValueModules } from './natives/keyValues.ts';
import { libraryModules, NOT_THERE } from './natives/libraries.ts';
import { reactNativeModules } from './natives/reactNative.ts';
import { socketModules } from './natives/sockets.ts';
import { transferModules } from './natives/transfers.ts';
import type { PhoneGlobal, PhoneSettings } from './phone.types.ts';
import { makePerson } from './screen/makePerson.ts';
import { makeScreen } from './screen/makeScreen.ts';

/* The process of one phone: it runs the application's bundle, and does what a journey says by messages. */

const settings: PhoneSettings = JSON.parse(process.argv[2] ?? '');

/**
 * `process.send` exists only in a process started with a message channel; without one, messages
 * are dropped.
 */
const tell = (message: object) => void process.send?.(message);
/** Leaves out the stack's lines about Node and tsx, which can hold whole files. */
const report = (what: string) => tell({ fault: what.replace(/^ +at .*(data:|node:).*\n?/gm, '') });
/**
 * Reads `stack` without `instanceof`, since errors of the context aren't instances of Node's
 * `Error`. A thrown string has no stack and is written as it is.
 */
const describe = (error: unknown) => String((error as Error | undefined)?.stack ?? error);
// With these two handlers Node doesn't end the process on a stray error: it becomes a message, and
// the phone goes on.
process.on('uncaughtException', (error) => report(describe(error)));
process.on('unhandledRejection', (error) => report(`Nobody caught: ${describe(error)}`));

const context = createContext({}, { name: 'the application' });
/**
 * The global as the code inside sees it, with its own `Object`, `Array` and `Promise`, distinct
 * from Node's.
 */
const global: PhoneGlobal = runInContext('globalThis', context);
const { toPhone } = makeCrossing(global);

type Emitter = { emit(event: string, ...payload: unknown[]): void };
type Registry = { runApplication(name: string, parameters: object): void };
/** What the application lets native code call. */
const callable: { RCTDeviceEventEmitter?: () => Emitter; AppRegistry?: () => Registry } = {};

const host: Host = {
  ...settings,
  context,
  global,
  toPhone,
  report,
  // Keeps the path and the query, and swaps the origin: a request for `/items?limit=5` on any host
  // goes to that path on the test's server. A relative URL throws.
  reach: (url) => {
    const { pathname, search } = new URL(url);
    return settings.server + pathname + search;
  },
  answers: { picked: [], button: '' },
  // Until the application has registered its emitter, events are dropped without a report.
  emit: (event, ...payload) =>
    host.guard(() => callable.RCTDeviceEventEmitter?.().emit(event, ...payload.map(toPhone)))(),
  // Catches only what is thrown while `run` runs, and then gives `undefined`. A rejected promise
  // passes through, and is reported above if nobody handles it.
  guard:
    (run) =>
    (...args) => {
      try {
        return run(...args);
      } catch (error) {
        report(describe(error));
        return undefined;
      }
    },
};

weakenEngine(global, settings.system, settings.timeZone);
installHost(host);
const screen = makeScreen(host);
/**
 * `gestures` and `animations` need each other. The arrow reads `gestures` only when called, which
 * must not happen before the next line has run.
 */
const animations = makeAnimations(host, (gesture, state) => gestures.setState(gesture, state));
const gestures = makeGestures(host, animations.tell);
const expo = makeExpo(host);
expo.install(expoModules(host, expo.shareClass));

const members: Record<string, Members> = {
  ...reactNativeModules(host, screen),
  ...libraryModules(host),
  ...animations.modules,
  ...gestures.modules,
  ...databaseModules(host),
  ...keyValueModules(host),
  ...socketModules(host),
  ...transferModules(host),
};
/** Each module has these. They do nothing: events go to the whole application, whoever listens. */
const EVENTS = silent('addListener', 'removeListeners');
/** React Native's experiments, all of them switched off. */
const experiments = new Proxy({}, { get: () => () => false });
/**
 * Modules are made at the first request and kept, so each later request for a name gets the same
 * object.
 */
const modules = new Map<string, object>([['NativeReactNativeFeatureFlagsCxx', experiments]]);
const findModule = (name: string) => {
  const known = members[name];
  if (known && !modules.has(name)) modules.set(name, makeModule(host, name, { ...EVENTS, ...known }));
  const found = modules.get(name) ?? null;
  // The application still gets `null` for an unknown name; the report is left out for names that
  // are expected to be absent.
  if (!found && !NOT_THERE.has(name)) report(`The phone in the tests has no module ${name}`);
  return found;
};

Object.assign(global, {
  nativeFabricUIManager: screen.fabric,
  __turboModuleProxy: findModule,
  nativeModuleProxy: new Proxy({}, { get: (_, name) => (typeof name === 'string' ? findModule(name) : undefined) }),
  // Stores the maker without calling it; it is called at each use.
  RN$registerCallableModule: (name: 'AppRegistry', make: () => Registry) => {
    callable[name] = make;
  },
});

const code = readFileSync(settings.bundle, 'utf8');
// Compiling is inside the guard as well, so a syntax error in the bundle is reported like any
// other.
host.guard(() => new Script(code, { filename: 'application.js' }).runInContext(context))();
host.guard(() => callable.AppRegistry?.().runApplication('main', { rootTag: 1, initialProps: {}, fabric: true }))();

const person = makePerson(host, screen, gestures.drag);
// Messages aren't queued: an action can begin while an earlier one still waits, so answers may
// come out of order, and the id tells them apart.
process.on('message', async ({ id, action, args }: { id: number; action: keyof typeof person; args: never[] }) => {
  try {
    tell({ id, result: await (person[action] as (...given: never[]) => unknown)(...args) });
  } catch (error) {
    tell({ id, error: (error as Error).message });
  }
});
// The test that started this process is gone.
process.on('disconnect', () => process.exit());
// Sent last, when the bundle has been evaluated and the application asked to run, even if either
// of them failed.
tell({ isOn: true });
