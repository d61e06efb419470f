/*
 * Checks how a panel's width is resolved, how toggling moves through the shared layout store, and
 * which tool counts as active.
 */
import { beforeEach, expect, it } from 'vitest';
import {
  closeMiniAppSidebar,
  miniAppSidebarLayout$,
  openMiniAppSidebar,
  resolveActiveMiniApp,
  resolveMiniAppWidth,
  toggleMiniAppSidebar,
} from './miniAppSidebar';

// Closing resets only the open flag; the last key stays in the store from one test to the next.
beforeEach(closeMiniAppSidebar);

// In the last row the minimum exceeds the maximum, and the maximum wins. Without a dragged width,
// a tool's default comes before the 380 passed in.
it.each([
  [{}, 200, 320],
  [{}, 900, 560],
  [{ minWidth: 400 }, undefined, 400],
  [{ defaultWidth: 500 }, undefined, 500],
  [{ minWidth: 700, maxWidth: 600 }, undefined, 600],
])('for %j, dragged to %s, the width is %i', (app, dragged, width) => {
  expect(resolveMiniAppWidth(app, dragged, 380)).toBe(width);
});

it('closes the tool that is open, switches to another, and opens the last one again', () => {
  openMiniAppSidebar('tasks');
  toggleMiniAppSidebar('patients');
  expect(miniAppSidebarLayout$.peek()).toMatchObject({ open: true, activeKey: 'patients' });
  // The second press on the same tool closes it but keeps its key.
  toggleMiniAppSidebar('patients');
  expect(miniAppSidebarLayout$.peek()).toMatchObject({ open: false, activeKey: 'patients' });
  toggleMiniAppSidebar('patients');
  expect(miniAppSidebarLayout$.open.peek()).toBe(true);
});

it('shows the first tool while none was chosen, and none that the list lacks', () => {
  const apps = [{ key: 'tasks' }, { key: 'patients' }];
  expect(resolveActiveMiniApp(apps, null)).toBe(apps[0]);
  expect(resolveActiveMiniApp(apps, 'ai-chat')).toBeUndefined();
});
