import { afterAll, vi } from 'vitest';
import { builtinEnvironments } from 'vitest/runtime';

/*
 * The files of tests share processes, since starting one takes longer than most of them. Each has a window and modules
 * of its own all the same, and meets nothing that those before it have left.
 */

const LAST_WINDOW = Symbol.for('the window of the last file');
const global = globalThis as typeof globalThis & { [LAST_WINDOW]?: { close(): Promise<void> } };

// The last window stays open until now: what was still under way there would fail without it.
await global[LAST_WINDOW]?.close();
const names = new Set(Reflect.ownKeys(global));
const { teardown } = await builtinEnvironments.jsdom.setup(global, {});

const { setTimeout, setInterval } = global;
const timers: ReturnType<typeof setTimeout>[] = [];
const noting = (start: typeof setTimeout | typeof setInterval) =>
  ((...call: Parameters<typeof setTimeout>) => {
    const timer = start(...call);
    timers.push(timer);
    return timer;
  }) as never;
Object.assign(global, { setTimeout: noting(setTimeout), setInterval: noting(setInterval) });

global[LAST_WINDOW] = {
  close: async () => {
    for (const timer of timers) clearTimeout(timer);
    Object.assign(global, { setTimeout, setInterval });
    await teardown(global);
    for (const name of Reflect.ownKeys(global)) if (!names.has(name)) Reflect.deleteProperty(global, name);
  },
};

afterAll(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // What this file is still loading, such as a lazy part, would else be among the modules of the next one.
  await vi.dynamicImportSettled();
  vi.resetModules();
});
