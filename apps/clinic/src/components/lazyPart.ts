import { type ComponentType, lazy, useEffect, useState } from 'react';

type Read = () => PromiseLike<unknown>;

const unread: Read[] = [];
/** Since everything known by then was read ahead. */
let hasCaughtUp = false;

const readLater = (read: Read) => {
  unread.push(read);
  // What is drawn later brings parts of its own, as a form does with its layers.
  if (hasCaughtUp) void readAhead();
};

/**
 * A lazily loaded component. Its code is prefetched when the application is idle, or else loaded when it is first
 * rendered. (React's own `lazy` would suspend even then, and React holds back whatever suspended for 300 ms.)
 *
 *     const PatientRowMenu = lazyPart(() => import('./PatientRowMenu'));
 */
export const lazyPart = <Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>) => {
  let part: { default: ComponentType<Props> } | undefined;
  const read = async () => {
    part = await load();
    return part;
  };
  readLater(read);
  // biome-ignore lint/suspicious/noThenProperty: React goes on at once with what answers at once
  const ready = { then: (resolve: (module: typeof part) => void) => resolve(part) } as Promise<
    NonNullable<typeof part>
  >;
  return lazy(() => (part ? ready : read()));
};

const TRY_AGAIN_AFTER_MS = 5000;

/**
 * The same for functions: a hook that gives the module as soon as it is there.
 *
 *     const useRules = lazyFunctions(() => import('./rules'));
 *     const rules = useRules();
 */
export const lazyFunctions = <Module extends object>(load: () => Promise<Module>) => {
  let module: Module | undefined;
  const read = async () => {
    module ??= await load();
  };
  readLater(read);
  return (isWanted = true): Module | undefined => {
    const [isRead, setIsRead] = useState(module !== undefined);
    useEffect(() => {
      if (!isWanted || isRead) return;
      let timer: ReturnType<typeof setTimeout> | undefined;
      let isOver = false;
      const attempt = () =>
        read().then(
          () => !isOver && setIsRead(true),
          // Without a network it may not be there yet.
          () => {
            if (!isOver) timer = setTimeout(attempt, TRY_AGAIN_AFTER_MS);
          },
        );
      void attempt();
      return () => {
        isOver = true;
        clearTimeout(timer);
      };
    }, [isWanted, isRead]);
    return isWanted ? module : undefined;
  };
};

/** A busy computer has no quiet moment, and what is got ready in one is wanted all the same. */
const LONGEST_WAIT_MS = 1000;

/** Resolves once the application is idle. */
export const quietMoment = () =>
  new Promise<unknown>((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve, { timeout: LONGEST_WAIT_MS });
    else setTimeout(resolve, 100);
  });

/** Prefetches all lazy parts and the given files, one by one, so that nothing opens more slowly the first time. */
export const readAhead = async (files: readonly Read[] = []) => {
  hasCaughtUp = false;
  unread.push(...files);
  // Each may bring more.
  for (let read = unread.shift(); read; read = unread.shift()) {
    await quietMoment();
    // Without a network it is tried again when it is wanted.
    await Promise.resolve(read()).catch(() => {});
  }
  hasCaughtUp = true;
};
