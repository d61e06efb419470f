import { type ComponentType, lazy, useEffect, useState } from 'react';

type Load = () => PromiseLike<unknown>;

const notPrefetched: Load[] = [];
/** True once every registered part has been prefetched. */
let isAllPrefetched = false;

const register = (load: Load) => {
  notPrefetched.push(load);
  // Code that is loaded later registers parts of its own, as a form does with its layers.
  if (isAllPrefetched) void prefetchParts();
};

/**
 * A lazily loaded component. Its code is prefetched when the application is idle, or else loaded when it is first
 * rendered. (React's own `lazy` would suspend even then, and React holds back whatever suspended for 300 ms.)
 *
 *     const PatientRowMenu = lazyPart(() => import('./PatientRowMenu'));
 */
export const lazyPart = <Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>) => {
  let part: { default: ComponentType<Props> } | undefined;
  const loadPart = async () => {
    part = await load();
    return part;
  };
  register(loadPart);
  // biome-ignore lint/suspicious/noThenProperty: a thenable that resolves synchronously doesn't make React suspend
  const ready = { then: (resolve: (module: typeof part) => void) => resolve(part) } as Promise<
    NonNullable<typeof part>
  >;
  return lazy(() => (part ? ready : loadPart()));
};

/**
 * A lazily loaded module that code awaits. Once it was prefetched, that works without a network, too.
 *
 *     const loadReader = lazyModule(() => import('exifreader'));
 *     const { load } = await loadReader();
 */
export const lazyModule = <Module extends object>(load: () => Promise<Module>) => {
  register(load);
  return load;
};

const TRY_AGAIN_AFTER_MS = 5000;

/**
 * A lazily loaded module for components: a hook that returns it as soon as it is there.
 *
 *     const useRules = lazyFunctions(() => import('./rules'));
 *     const rules = useRules();
 */
export const lazyFunctions = <Module extends object>(
  load: () => Promise<Module>,
  { isForFew = false }: { /** Not prefetched, since hardly anybody needs them. */ isForFew?: boolean } = {},
) => {
  let module: Module | undefined;
  const loadModule = async () => {
    module ??= await load();
  };
  if (!isForFew) register(loadModule);
  return (isWanted = true): Module | undefined => {
    const [isLoaded, setIsLoaded] = useState(module !== undefined);
    useEffect(() => {
      if (!isWanted || isLoaded) return;
      let timer: ReturnType<typeof setTimeout> | undefined;
      let isOver = false;
      const attempt = () =>
        loadModule().then(
          () => !isOver && setIsLoaded(true),
          // The module isn't prefetched yet, and there is no network.
          () => {
            if (!isOver) timer = setTimeout(attempt, TRY_AGAIN_AFTER_MS);
          },
        );
      void attempt();
      return () => {
        isOver = true;
        clearTimeout(timer);
      };
    }, [isWanted, isLoaded]);
    return isWanted ? module : undefined;
  };
};

/** `requestIdleCallback` may never fire on a busy device, so the wait is capped. */
const LONGEST_WAIT_MS = 1000;

/** Resolves once the application is idle. */
export const whenIdle = () =>
  new Promise<unknown>((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve, { timeout: LONGEST_WAIT_MS });
    else setTimeout(resolve, 100);
  });

/** Prefetches all lazy parts and the given files, one by one, so that nothing opens more slowly the first time. */
export const prefetchParts = async (files: readonly Load[] = []) => {
  isAllPrefetched = false;
  notPrefetched.push(...files);
  // Each part may register others.
  for (let load = notPrefetched.shift(); load; load = notPrefetched.shift()) {
    await whenIdle();
    // A part that fails, as without a network, is loaded again when it is rendered.
    await Promise.resolve(load()).catch(() => {});
  }
  isAllPrefetched = true;
};
