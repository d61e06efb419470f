import { type ComponentType, createElement, useEffect, useEffectEvent, useReducer, useState } from 'react';
import { createLogger } from '#/library/logging/createLogger';
import { failureWords } from './boundaries/failureWords';
import { dropKeys, holdUntilOpen } from './layers/heldKeys';
import { showToast } from './toast';

const logger = createLogger('lazyPart');

type Load = () => PromiseLike<unknown>;

const notPrefetched: Load[] = [];
/** True once every registered part has been prefetched. */
let isAllPrefetched = false;

const register = (load: Load) => {
  notPrefetched.push(load);
  // Code that is loaded later registers parts of its own, as a form does with its layers.
  if (isAllPrefetched) void prefetchParts();
};

const TRY_AGAIN_AFTER_MS = 5000;

export const tellNotLoaded = () => {
  dropKeys();
  showToast({ id: 'not-loaded', text: `${failureWords.notLoaded}. ${failureWords.loadAgain}`, tone: 'error' });
};

let tries = 0;
/** Called when people try again what failed: a `lazyContent` that didn't come is then loaded anew. */
export const loadLostContent = () => {
  tries++;
};

type LoadPart<Props> = () => Promise<{ default: ComponentType<Props> }>;

/**
 * React's own `lazy` would suspend also for code that is there, and React holds back whatever suspended for 300 ms. And
 * it would remember a failure for good.
 */
const makePart = <Props extends object>(load: LoadPart<Props>, isContent: boolean) => {
  let part: { default: ComponentType<Props> } | undefined;
  let loading: Promise<void> | undefined;
  let failure: { error: unknown; tries: number } | undefined;
  const loadPart = async () => {
    part = await load();
  };
  const loadForPage = async () => {
    try {
      await loadPart();
    } catch (error) {
      failure = { error, tries };
      if (!isContent) logger.error('A part of the page was not loaded', error);
    }
    loading = undefined;
  };
  register(loadPart);
  return (props: Props) => {
    const [, render] = useReducer((count: number) => count + 1, 0);
    if (!part && (!failure || (isContent && failure.tries < tries))) {
      if (!loading && 'isOpen' in props && props.isOpen) holdUntilOpen();
      loading ??= loadForPage();
      // Suspends as `lazy` does. After `use`, each test of a screen would have to await its first rendering.
      throw loading;
    }
    if (part) return createElement(part.default, props);
    if (isContent) throw failure?.error;
    return createElement(Absent, { ...props, load: () => loadPart().then(render) });
  };
};

/**
 * A lazily loaded component. Its code is prefetched when the application is idle, or else loaded when it is first
 * rendered. As long as it doesn't come, nothing stands in its place, and the rest of the page goes on.
 *
 *     const PatientRowMenu = lazyPart(() => import('./PatientRowMenu'));
 */
export const lazyPart = <Props extends object>(load: LoadPart<Props>) => makePart(load, false);

/** A `lazyPart` that the page can't do without: if it doesn't come, the error boundary around it says so. */
export const lazyContent = <Props extends object>(load: LoadPart<Props>) => makePart(load, true);

/** Also for layers that need other props to be open: without these, nobody is told that one isn't loaded. */
export type LayerState = { isOpen: boolean; onClose: () => void };
type AbsentProps = Partial<LayerState> & { load: () => Promise<void> };

/** Stands for a part that didn't come, until it does. Whoever opens a layer is told instead, and may press again. */
function Absent({ load, onClose, isOpen = onClose !== undefined }: AbsentProps) {
  const isLayer = onClose !== undefined;
  const loadOnce = useEffectEvent(() => load());
  const giveUp = useEffectEvent(() => {
    tellNotLoaded();
    onClose?.();
  });
  useEffect(() => {
    if (isOpen) void loadOnce().catch(giveUp);
    if (isLayer) return;
    const timer = setInterval(() => loadOnce().catch(() => {}), TRY_AGAIN_AFTER_MS);
    return () => clearInterval(timer);
  }, [isOpen, isLayer]);
  return null;
}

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

/**
 * Prefetches all lazy parts and the given files, one by one, so that nothing opens more slowly the first time. Before
 * each, it waits for `mayGoOn`.
 */
export const prefetchParts = async (files: readonly Load[] = [], mayGoOn: () => Promise<unknown> = whenIdle) => {
  isAllPrefetched = false;
  notPrefetched.push(...files);
  // Each part may register others.
  for (let load = notPrefetched.shift(); load; load = notPrefetched.shift()) {
    await mayGoOn();
    // A part that fails, as without a network, is loaded again when it is rendered.
    await Promise.resolve(load()).catch(() => {});
  }
  isAllPrefetched = true;
};
