/*
 * Plays the events of a page on a fake window and checks that the worker is terminated and the
 * page reloaded only when the page is kept.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { openWorker } from './openWorker';

afterEach(() => void vi.unstubAllGlobals());

it.each([
  { name: 'is kept for whoever goes back', persisted: true, times: 1 },
  { name: 'ends, and takes its worker along', persisted: false, times: 0 },
])('lets go of the database when its page $name', ({ persisted, times }) => {
  const terminate = vi.fn();
  const reload = vi.fn();
  const page = Object.assign(new EventTarget(), { location: { reload } });
  const turn = (name: string) => page.dispatchEvent(Object.assign(new Event(name), { persisted }));
  vi.stubGlobal('window', page);
  vi.stubGlobal(
    'Worker',
    vi.fn(
      class {
        terminate = terminate;
      },
    ),
  );
  openWorker('/worker.js');
  // The first showing must not reload: the listener that does so is added only on a `pagehide`
  // with `persisted`.
  turn('pageshow');
  turn('pagehide');
  expect(terminate).toHaveBeenCalledTimes(times);
  expect(reload).not.toHaveBeenCalled();
  turn('pageshow');
  expect(reload).toHaveBeenCalledTimes(times);
});
