import type { Context } from 'node:vm';
import type { PhoneGlobal, PhoneSettings, SystemAnswers } from '../phone.types.ts';

/** What the stand-ins for native code share. */
export type Host = PhoneSettings & {
  /** The phone's engine, and what it has. */
  context: Context;
  global: PhoneGlobal;
  /** Hands a value over to the phone's engine; see `makeCrossing`. */
  toPhone(value: unknown): unknown;
  /** Where an address of the internet leads in a journey: always to its server. */
  reach(url: string): string;
  /** Sends an event to the application, as native modules do. */
  emit(event: string, ...payload: unknown[]): void;
  /** Runs what the application gave, and reports what it throws. */
  guard<Args extends unknown[]>(run: (...args: Args) => unknown): (...args: Args) => unknown;
  /** Reports a fault, which makes the journey fail. */
  report(what: string): void;
  answers: SystemAnswers;
};

export type Members = Record<string, unknown>;

/** Members that the language itself, or a library, looks up on any object. */
const ASKED_OF_EVERYTHING = new Set([
  'then',
  'toJSON',
  '$$typeof',
  '__esModule',
  '__expo_module_name__',
  'default',
  'constructor',
  'nodeType',
  'ViewPrototypes',
  'removeListeners',
  'startObserving',
  'stopObserving',
]);

/**
 * A native module. Whoever reads a member that isn't listed fails the journey: were it answered with nothing, nobody
 * would know whether the application can go on with what a phone gives. Look up there what it does, and add it.
 */
export const makeModule = (host: Host, name: string, members: Members, inherited: object = {}): object =>
  new Proxy(host.toPhone(members) as object, {
    get: (target, key) => {
      if (key in target) return Reflect.get(target, key);
      const member = Reflect.get(inherited, key);
      if (member !== undefined) return typeof member === 'function' ? member.bind(inherited) : member;
      if (typeof key === 'string' && !ASKED_OF_EVERYTHING.has(key))
        host.report(`The phone in the tests knows no ${name}.${key}`);
      return undefined;
    },
  });

/** Values that libraries read when they are loaded, but that nobody uses. */
export const absent = (...names: string[]): Members => Object.fromEntries(names.map((name) => [name, null]));

const doNothing = () => undefined;

/** Calls whose effect no journey can see. */
export const silent = (...names: string[]): Members => Object.fromEntries(names.map((name) => [name, doNothing]));

export const constants = (values: object): Members => ({ getConstants: () => values });
