/*
 * Wraps a user's stores in proxies that share one flag. Once the flag is set, asynchronous methods
 * called through a proxy reject without reaching their store, while calls already under way go on.
 */
import type { FileSystem, TextStore, UserFiles } from './UserFiles';

/**
 * These return plain values, not promises, so they go on working after the close.
 */
const IMMEDIATE: unknown[] = ['path', 'onOtherTabsChange'] satisfies (keyof FileSystem | keyof TextStore)[];

/** Adds a `close` to files that need none. It only makes later calls fail. */
export const closable = (files: Omit<UserFiles, 'close'>): UserFiles => {
  let isClosed = false;
  const untilClosed = <Service extends object>(service: Service): Service =>
    new Proxy(service, {
      get: (target, name) => {
        const value = Reflect.get(target, name);
        if (typeof value !== 'function') return value;
        // The flag is read at each call, so a method fetched before the close fails after it too.
        // `this` must be the target: private fields such as `#root` can't be reached through a
        // proxy.
        return (...args: unknown[]) =>
          isClosed && !IMMEDIATE.includes(name)
            ? Promise.reject(new Error('These files are closed'))
            : value.apply(target, args);
      },
    });
  return {
    attachments: untilClosed(files.attachments),
    renditions: untilClosed(files.renditions),
    staging: files.staging && untilClosed(files.staging),
    transfers: untilClosed(files.transfers),
    parts: untilClosed(files.parts),
    freeSpace: files.freeSpace,
    close: async () => {
      isClosed = true;
    },
  };
};
