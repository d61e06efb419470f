/*
 * Runs `applyUpdateWithNewTab` against an in-memory worker and a fake clock. The handle, the
 * worker and `reload` all write to the shared `events` list, so the tests compare the order of
 * steps and not just their presence. The list is emptied and the globals are stubbed anew for each
 * test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { applyUpdateWithNewTab } from './offlineCacheState';

const events: string[] = [];
const note = (event: string) => void events.push(event);

/** A browser whose worker answers at once, or never. */
const openBrowser = (answer?: object) => {
  const container: EventTarget = Object.assign(new EventTarget(), {
    controller: {
      postMessage: ({ type }: { type: string }) => {
        note(type);
        // Answers inside `postMessage` itself, so a listener added after the request would miss
        // it.
        if (answer) container.dispatchEvent(new MessageEvent('message', { data: answer }));
      },
    },
    // Without a registration there is no waiting worker, so the request goes to the controller as
    // "ACTIVATE_LATEST_VERSION".
    getRegistration: async () => undefined,
  });
  vi.stubGlobal('navigator', { serviceWorker: container });
};

beforeEach(() => {
  events.length = 0;
  vi.useFakeTimers();
  vi.stubGlobal('document', { location: { reload: () => note('reload') } });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('closes what is open, has the new version activated and only then loads the page again', async () => {
  openBrowser({ type: 'VERSION_ACTIVATED' });
  await applyUpdateWithNewTab({ close: async () => note('close') });
  expect(events).toEqual(['close', 'ACTIVATE_LATEST_VERSION', 'reload']);
  // The answer must also clear the six-second timer.
  expect(vi.getTimerCount()).toBe(0);
});

it('loads the page again after six seconds without an answer', async () => {
  openBrowser();
  const applied = applyUpdateWithNewTab();
  // One millisecond short of the timeout: the request is out, but the page must not reload yet.
  await vi.advanceTimersByTimeAsync(5999);
  expect(events).toEqual(['ACTIVATE_LATEST_VERSION']);
  await vi.advanceTimersByTimeAsync(1);
  await applied;
  expect(events).toEqual(['ACTIVATE_LATEST_VERSION', 'reload']);
});

it('loads the page again at once where there are no service workers', async () => {
  vi.stubGlobal('navigator', {});
  await applyUpdateWithNewTab();
  expect(events).toEqual(['reload']);
});
