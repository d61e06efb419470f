import { randomUUID } from 'node:crypto';
import { runInContext } from 'node:vm';
import { type Host, type Members, makeModule } from './host.ts';

/**
 * What Expo's native code puts into the engine: libraries make subclasses of these, so they must be of the same engine.
 */
const CORE = `
class EventEmitter {
  #listeners = {};
  addListener(name, listener) {
    (this.#listeners[name] ??= new Set()).add(listener);
    return { remove: () => this.#listeners[name].delete(listener) };
  }
  removeListener(name, listener) { this.#listeners[name]?.delete(listener); }
  removeAllListeners(name) { delete this.#listeners[name]; }
  emit(name, ...args) { for (const listener of [...(this.#listeners[name] ?? [])]) listener(...args); }
  listenerCount(name) { return this.#listeners[name]?.size ?? 0; }
}
class SharedObject extends EventEmitter { release() {} }
class SharedRef extends SharedObject {}
class NativeModule extends EventEmitter {}
({
  core: { EventEmitter, SharedObject, SharedRef, NativeModule },
  share: (link) => class extends SharedObject { constructor(...args) { super(); link(this, args); } },
})`;

type AnyClass = new (...args: never[]) => object;
type AnyFunction = (this: unknown, ...args: unknown[]) => unknown;
/** Tells the application's object of an event: for classes of ours that have such a member. */
export type Emit = (event: string, ...payload: unknown[]) => void;
type Core = Record<'EventEmitter' | 'SharedObject' | 'SharedRef' | 'NativeModule', AnyClass>;

/** The events of Expo's views, for those to which the application listens. */
const VIEW_EVENTS: Readonly<Record<string, readonly string[]>> = {
  ExpoCamera: ['CameraReady', 'MountError', 'BarcodeScanned', 'PictureSaved'],
};

const membersOf = (Class: AnyClass) => {
  const members: Record<string, PropertyDescriptor> = {};
  for (let prototype = Class.prototype; prototype !== Object.prototype; prototype = Object.getPrototypeOf(prototype))
    Object.assign(members, { ...Object.getOwnPropertyDescriptors(prototype), ...members });
  const { constructor: _, ...others } = members;
  return Object.entries(others);
};

/** Expo's global object. The functions that `install` gets run when the application first uses their module. */
export const makeExpo = (host: Host) => {
  const { core, share } = runInContext(CORE, host.context) as {
    core: Core;
    share(link: (shared: object, args: unknown[]) => void): AnyClass;
  };
  /** The object of this process behind each of the application. */
  const natives = new WeakMap<object, object>();
  const nativeOf = (value: unknown) => (typeof value === 'object' && value !== null && natives.get(value)) || value;
  const sharedClasses = new Map<unknown, AnyClass>();

  /** Lets the application use a class of ours, and derive its own from it. */
  const shareClass = (Class: AnyClass): AnyClass => {
    const shared = share((object, args) => {
      const [given] = args;
      const native = given instanceof Class ? given : new Class(...(args.map(nativeOf) as never[]));
      natives.set(object, native);
      if ('emit' in native) {
        const emit = host.guard((object as { emit: Emit }).emit.bind(object));
        native.emit = (event: string, ...payload: unknown[]) => emit(event, ...payload.map(host.toPhone));
      }
    });
    sharedClasses.set(Class, shared);
    const expose = (member: AnyFunction | undefined) =>
      member &&
      (host.toPhone(function (this: object, ...args: unknown[]) {
        const result = member.apply(natives.get(this), args.map(nativeOf));
        const Shared = sharedClasses.get(Object(result).constructor);
        return Shared ? new Shared(...([result] as never[])) : result;
      }) as AnyFunction);
    for (const [name, { get, set, value }] of membersOf(Class)) {
      const member = value ? { value: expose(value), writable: true } : { get: expose(get), set: expose(set) };
      Object.defineProperty(shared.prototype, name, { configurable: true, ...member });
    }
    return shared;
  };

  const install = (modules: Readonly<Record<string, () => Members>>) => {
    const made = new Map<string, object>();
    const find = (name: string) => {
      const members = modules[name];
      if (members && !made.has(name)) made.set(name, makeModule(host, name, members(), new core.NativeModule()));
      return made.get(name);
    };
    host.global.expo = {
      ...core,
      modules: new Proxy({}, { get: (_, name) => (typeof name === 'string' ? find(name) : undefined) }),
      uuidv4: () => randomUUID(),
      getViewConfig: (name: string) =>
        host.toPhone({
          validAttributes: {},
          directEventTypes: Object.fromEntries(
            (VIEW_EVENTS[name] ?? []).map((event) => [`top${event}`, { registrationName: `on${event}` }]),
          ),
        }),
    };
  };

  return { shareClass, install };
};

export type ShareClass = ReturnType<typeof makeExpo>['shareClass'];
