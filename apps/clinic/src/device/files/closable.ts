import type { FileSystem, TextStore, UserFiles } from './UserFiles';

const IMMEDIATE: unknown[] = ['path', 'onOtherTabsChange'] satisfies (keyof FileSystem | keyof TextStore)[];

/** Where nothing has to be closed, this refuses what comes after the end. */
export const closable = (files: Omit<UserFiles, 'close'>): UserFiles => {
  let isClosed = false;
  const untilClosed = <Service extends object>(service: Service): Service =>
    new Proxy(service, {
      get: (target, name) => {
        const value = Reflect.get(target, name);
        if (typeof value !== 'function') return value;
        return (...given: unknown[]) =>
          isClosed && !IMMEDIATE.includes(name)
            ? Promise.reject(new Error('These files are closed'))
            : value.apply(target, given);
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
