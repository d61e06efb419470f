/*
 * Carries values between JavaScript engines that share one process. A value is packed into a
 * parcel, and `unpack` then builds its counterpart with the constructors of the engine that asks,
 * or hands over the value itself. Engines hold opaque references, made by `wrap`, and one WeakMap
 * leads from these back to the parcels. Packing goes from the inside out: containers expect
 * members that are wrapped already, and look them up while they are packed, not when they are
 * unpacked.
 */
import type { PhoneGlobal } from '../phone.types.ts';

/** A value on its way from one engine to another: each makes its own of it. */
type Parcel = { unpack(engine: PhoneGlobal): unknown };

/**
 * Looked up on the engine's global at each unpacking, so they have to be installed by then, though
 * not yet when a value is packed.
 */
type Unpackers = {
  __valueUnpacker(value: unknown, category: string): unknown;
  __customSerializableUnpacker(value: unknown, type: number): unknown;
  __synchronizableUnpacker(parcel: object): unknown;
  __shareableHostUnpacker(initial: unknown, decorate: unknown): unknown;
  __shareableGuestUnpacker(host: number, parcel: object, decorate: unknown): unknown;
};
const unpackersOf = (engine: PhoneGlobal) => engine as unknown as Unpackers;

/**
 * Kept beside the references, so that nothing on a reference leads to its parcel. The keys are
 * weak: an entry lasts no longer than its reference.
 */
const parcels = new WeakMap<object, Parcel>();

/** A reference to a parcel, as an engine holds it: it can pass it on, and not look into it. */
export const wrap = (engine: PhoneGlobal, parcel: Parcel): object => {
  // Built with the engine's own `Object`, so that the reference has the prototype which code in
  // that engine expects.
  const wrapped = Object.assign(new engine.Object(), { __serializableRef: true });
  parcels.set(wrapped, parcel);
  return wrapped;
};

/**
 * An absent member counts as `undefined` and needs no wrapping. Anything else must be a reference
 * from `wrap`: a bare `null`, 5 or plain object throws.
 */
export const parcelOf = (wrapped: unknown): Parcel => {
  if (wrapped === undefined) return { unpack: () => undefined };
  const parcel = parcels.get(wrapped as object);
  if (!parcel)
    throw new Error('[Worklets] Attempted to extract from an Object that wasn’t converted to a Serializable.');
  return parcel;
};

/** A parcel that each engine unpacks only once. */
const once = (unpack: Parcel['unpack']): Parcel => {
  // Keyed by engine, and asked with `has`, so that a result of `undefined` is kept too. If
  // unpacking throws, nothing is stored and the next request tries again.
  const made = new WeakMap<object, unknown>();
  return {
    unpack: (engine) => {
      if (!made.has(engine)) made.set(engine, unpack(engine));
      return made.get(engine);
    },
  };
};

/**
 * The members are fixed at packing: a property that is set on the source later reaches no copy.
 * With a reference to 1 under `a`, each unpacking gives a new `{ a: 1 }`.
 */
const packMembers = (value: object): Parcel => {
  const members = Object.entries(value).map(([key, member]) => [key, parcelOf(member)] as const);
  return {
    unpack: (engine) => {
      const copy = new engine.Object() as Record<string, unknown>;
      for (const [key, member] of members) copy[key] = member.unpack(engine);
      return copy;
    },
  };
};

/** The functions that pack the values of an engine, by the names under which the library calls them. */
export const packersOf = (home: PhoneGlobal) => {
  const wrapped =
    <Args extends unknown[]>(pack: (...args: Args) => Parcel) =>
    (...args: Args) =>
      wrap(home, pack(...args));
  // Every engine gets the very same value. That suits primitives; an object packed this way is
  // shared and not copied.
  const asItIs = (value: unknown): Parcel => ({ unpack: () => value });

  const list = (values: unknown[]): Parcel => {
    // `Array.from` also visits holes, which `map` would skip, so a hole becomes a parcel of
    // `undefined`.
    const members = Array.from(values, parcelOf);
    return { unpack: (engine) => engine.Array.from(members, (member) => member.unpack(engine)) };
  };
  // Because of `once`, the unpacker runs a single time per engine, and later requests there get
  // the same result.
  const worklet = (value: object): Parcel => {
    const members = packMembers(value);
    return once((engine) => unpackersOf(engine).__valueUnpacker(members.unpack(engine), 'Worklet'));
  };
  const initializer = (value: object): Parcel => {
    const members = packMembers(value);
    return once((engine) => unpackersOf(engine).__valueUnpacker(members.unpack(engine), 'Handle'));
  };
  /** A function runs only where it was written: elsewhere it can merely be passed on. */
  const remoteFunction = (value: unknown): Parcel => {
    // The parcel wraps itself for a foreign engine, so a function that travels out and back
    // unpacks at home as the original.
    const parcel: Parcel = { unpack: (engine) => (engine === home ? value : wrap(engine, parcel)) };
    return parcel;
  };
  // The inner array is only a view; the engine's own constructor makes the copy. Bytes are read at
  // unpacking, so writes made before then are included.
  const bytes = (value: ArrayBuffer): Parcel => ({
    unpack: (engine) => new engine.Uint8Array(new Uint8Array(value)).buffer,
  });
  // The order decides. Functions without a worklet's hash go first, and `null` must be gone before
  // `in` is used, which throws on it. A value with both a hash and `__init` counts as a worklet.
  // Buffers are compared with the constructor of `home`, since each engine has its own.
  const any = (value: unknown): Parcel => {
    if (typeof value === 'function' && !('__workletHash' in value)) return remoteFunction(value);
    if (value === null || (typeof value !== 'object' && typeof value !== 'function')) return asItIs(value);
    if ('__workletHash' in value && value.__workletHash !== undefined) return worklet(value);
    if ('__init' in value && value.__init !== undefined) return initializer(value);
    if (Array.isArray(value)) return list(value);
    if (value instanceof home.ArrayBuffer) return bytes(value);
    return packMembers(value);
  };

  return {
    // A reference is handed back as it is, so packing twice doesn't nest parcels.
    createSerializable: (value: unknown) =>
      typeof value === 'object' && value !== null && parcels.has(value) ? value : wrap(home, any(value)),
    createSerializableString: wrapped(asItIs),
    createSerializableNumber: wrapped(asItIs),
    createSerializableBoolean: wrapped(asItIs),
    createSerializableBigInt: wrapped(asItIs),
    createSerializableUndefined: wrapped(() => asItIs(undefined)),
    createSerializableNull: wrapped(() => asItIs(null)),
    createSerializableHostObject: wrapped(asItIs),
    createSerializableTurboModuleLike: wrapped(packMembers),
    createSerializableArray: wrapped(list),
    createSerializableObject: wrapped((value: object, isKept?: boolean) => {
      // A kept object is one per engine, shared by all who unpack it there; otherwise each
      // unpacking makes a fresh copy.
      const members = packMembers(value);
      return isKept ? once(members.unpack) : members;
    }),
    createSerializableMap: wrapped((keys: unknown[], values: unknown[]) => {
      const [packedKeys, packedValues] = [list(keys), list(values)];
      return {
        unpack: (engine) => {
          // Keys and values are paired by position: keys 1 and 2 with values `a` and `b` give 1 →
          // `a` and 2 → `b`. Of equal keys, the last one wins.
          const members = packedValues.unpack(engine) as unknown[];
          return new engine.Map((packedKeys.unpack(engine) as unknown[]).map((key, index) => [key, members[index]]));
        },
      };
    }),
    createSerializableSet: wrapped((values: unknown[]) => {
      const members = list(values);
      return { unpack: (engine) => new engine.Set(members.unpack(engine) as unknown[]) };
    }),
    createSerializableWorklet: wrapped(worklet),
    createSerializableInitializer: wrapped(initializer),
    createSerializableFunction: wrapped(remoteFunction),
    createCustomSerializable: wrapped((data: unknown, type: number) => {
      const packed = parcelOf(data);
      return {
        unpack: (engine) => unpackersOf(engine).__customSerializableUnpacker(packed.unpack(engine), type),
      };
    }),
  };
};

/** A value that lives in one engine, `host`, and that others ask for. */
export const packShareable = (
  host: PhoneGlobal,
  hostId: number,
  initial: Parcel,
  decorateHost: Parcel,
  decorateGuest: Parcel,
): Parcel => {
  // Built when the host first asks for it, and the same from then on.
  const atHome = once((engine) =>
    unpackersOf(engine).__shareableHostUnpacker(initial.unpack(engine), decorateHost.unpack(engine)),
  );
  // A guest receives a reference to this same parcel, so that it can pass the value on, even back
  // to the host, where it unpacks to the host's own.
  const parcel: Parcel = {
    unpack: (engine) =>
      engine === host
        ? atHome.unpack(engine)
        : unpackersOf(engine).__shareableGuestUnpacker(hostId, wrap(engine, parcel), decorateGuest.unpack(engine)),
  };
  return parcel;
};

/** A value that all engines see change. */
export const packSynchronizable = (initial: Parcel) => {
  // Engines get a reference to this one object and not a copy of `value`, so a new `value` set
  // here holds for all of them.
  const parcel = {
    value: initial,
    unpack: (engine: PhoneGlobal) => unpackersOf(engine).__synchronizableUnpacker(wrap(engine, parcel)),
  };
  return parcel;
};
export type Synchronizable = ReturnType<typeof packSynchronizable>;
