import type { PhoneGlobal } from '../phone.types.ts';

type Callable = (this: unknown, ...args: unknown[]) => unknown;

const isPlain = (value: object) => [Object.prototype, null].includes(Object.getPrototypeOf(value));

/**
 * Converts what passes between the phone's engine and the stand-ins, which run in Node's own. As on a phone, whatever
 * native code hands over is made anew in the phone's engine: a list of Node's could still do what the phone's cannot,
 * and none of its errors would be an `Error` there.
 */
export const makeCrossing = (global: PhoneGlobal) => {
  const copyBytes = (view: ArrayBufferView) =>
    new global.Uint8Array(new Uint8Array(view.buffer, view.byteOffset, view.byteLength));

  const fromPhone = (value: unknown): unknown =>
    typeof value === 'function' ? (...args: unknown[]) => value(...args.map(toPhone)) : value;

  const callable = (call: Callable): Callable =>
    function (...args) {
      try {
        return toPhone(call.apply(this, args.map(fromPhone)));
      } catch (error) {
        throw toPhone(error);
      }
    };

  const isOfPhone = (value: object): boolean => value instanceof global.Object;

  const toPhone = (value: unknown): unknown => {
    if (typeof value === 'function') return value instanceof global.Function ? value : callable(value as Callable);
    if (typeof value !== 'object' || value === null || isOfPhone(value)) return value;
    if (Array.isArray(value)) return global.Array.from(value, toPhone);
    if (value instanceof Promise)
      return new global.Promise((resolve, reject) => {
        value.then(
          (result) => resolve(toPhone(result)),
          (error) => reject(toPhone(error)),
        );
      });
    if (value instanceof Error)
      return Object.assign(new global.Error(value.message), 'code' in value ? { code: value.code } : {});
    if (value instanceof ArrayBuffer) return copyBytes(new Uint8Array(value)).buffer;
    if (ArrayBuffer.isView(value)) return copyBytes(value);
    if (!isPlain(value)) return value;
    const copy = new global.Object() as Record<string, unknown>;
    for (const [key, member] of Object.entries(value)) copy[key] = toPhone(member);
    return copy;
  };

  return { toPhone };
};
