/*
 * Checks that zoom settings survive a restart and in what form they are stored. A map stands in
 * for the device's storage, and `start` reloads the modules around it, so a value found after a
 * second `start` must have come from the map.
 */
import { beforeEach, expect, it, vi } from 'vitest';

/**
 * Hoisted because the mock's factory, which vitest moves above the imports, uses it.
 */
const stored = vi.hoisted(() => new Map<string, string>());
vi.mock('#/device/keyValue', () => ({
  openKeyValueStore: (store: string) => ({
    getString: (name: string) => stored.get(`${store}/${name}`),
    set: (name: string, text: string) => stored.set(`${store}/${name}`, text),
    remove: (name: string) => stored.delete(`${store}/${name}`),
    onOtherTabsChange: () => {},
  }),
  openTabStore: () => {},
}));

/** Loads the settings as a new start of the application does, with the user "rana". */
const start = async () => {
  // The reset must come first: the session state set below is then the same instance that
  // `./zoomSettings` imports.
  vi.resetModules();
  const { lastAuthenticatedUserId$, sessionExpired$ } = await import('#/library/session/state');
  lastAuthenticatedUserId$.set('rana');
  sessionExpired$.set(true);
  return import('./zoomSettings');
};

beforeEach(() => stored.clear());

// Heights of 0 or less are written as -1 and read back as 0.
it.each([
  [40, '40', 40],
  [0, '-1', 0],
  [-7, '-1', 0],
])('stores a height of %d as %s', async (height, text, found) => {
  const before = await start();
  expect(before.calendarCellHeight$.get()).toBe(25);
  before.calendarCellHeight$.set(height);
  expect(stored.get('user.rana/calendar.weekView.cellHeight')).toBe(text);
  expect(before.calendarCellHeight$.get()).toBe(found);
  expect((await start()).calendarCellHeight$.get()).toBe(found);
});

it('stores the choice of columns for each size of window', async () => {
  const before = await start();
  before.setColumnPreference(7, 4);
  before.setColumnPreference(3, 'auto');
  const { calendarColumnsPreference$ } = await start();
  expect(calendarColumnsPreference$.get()).toEqual({ byAutoCount: { 7: 4, 3: 'auto' } });
});
