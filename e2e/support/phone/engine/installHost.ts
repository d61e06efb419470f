import type { Host } from '../natives/host.ts';

/** After this time, React yields to other work. */
const SLICE_MS = 10;

/** What React Native puts into the engine before the bundle runs: timers, the log, and React's scheduler. */
export const installHost = (host: Host): void => {
  const { global, guard } = host;

  const asId = (timer: NodeJS.Timeout) => Number(timer);
  type Run = (...args: unknown[]) => void;
  let sliceEnd = 0;
  type Task = { run: ((didTimeout: boolean) => unknown) | null };

  Object.assign(global, {
    setTimeout: (run: Run, ms?: number, ...args: unknown[]) => asId(setTimeout(guard(run), ms, ...args)),
    setInterval: (run: Run, ms?: number, ...args: unknown[]) => asId(setInterval(guard(run), ms, ...args)),
    clearTimeout: (id?: number) => clearTimeout(id),
    clearInterval: (id?: number) => clearInterval(id),
    requestAnimationFrame: (run: Run) => asId(setTimeout(() => guard(run)(performance.now()), 16)),
    cancelAnimationFrame: (id?: number) => clearTimeout(id),
    nativePerformanceNow: () => performance.now(),
    // Logged errors also reach `ExceptionsManager`, with their place in the code.
    nativeLoggingHook: () => {},
    TextEncoder,
    btoa,
    atob,
    nativeRuntimeScheduler: {
      unstable_ImmediatePriority: 1,
      unstable_UserBlockingPriority: 2,
      unstable_NormalPriority: 3,
      unstable_LowPriority: 4,
      unstable_IdlePriority: 5,
      unstable_getCurrentPriorityLevel: () => 3,
      unstable_now: () => performance.now(),
      unstable_requestPaint: () => {},
      unstable_shouldYield: () => performance.now() > sliceEnd,
      unstable_scheduleCallback: (_priority: number, run: Task['run']) => {
        const task: Task = { run };
        const goOn = () => {
          if (!task.run) return;
          sliceEnd = performance.now() + SLICE_MS;
          const next = guard(task.run)(false);
          task.run = typeof next === 'function' ? (next as Task['run']) : null;
          if (task.run) setImmediate(goOn);
        };
        setImmediate(goOn);
        return task;
      },
      unstable_cancelCallback: (task: Task) => {
        task.run = null;
      },
    },
    RN$Bridgeless: true,
    // The phones still answer questions about views of the former architecture, and know none of them.
    RN$LegacyInterop_UIManager_getConstants: () => host.toPhone({}),
    RN$LegacyInterop_UIManager_getConstantsForViewManager: () => null,
    RN$LegacyInterop_UIManager_getDefaultEventTypes: () => host.toPhone({}),
  });
};
