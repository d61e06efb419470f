/*
 * Follows a shortcut from the device to the pending address, and the offer of shortcuts to the
 * device. The mocked device keeps the listener it is given, so the test can play a later choice by
 * calling it.
 */
import { expect, it, vi } from 'vitest';
import type { ChosenQuickAction } from '#/device/quickActions';
import { authenticatedAppReady$ } from './authenticatedAppReady';
import { initQuickActionCapture, pendingQuickAction$ } from './quickActions';

const device = vi.hoisted(() => ({
  initial: { params: { href: '/patients?new=patient' } },
  // A placeholder until subscribing replaces it, so choosing has no effect before the capture is
  // initialised.
  choose: (_: ChosenQuickAction) => {},
  declare: vi.fn(),
}));
vi.mock('#/device/quickActions', () => ({
  quickActions: {
    initial: device.initial,
    declare: device.declare,
    subscribe: (listener: typeof device.choose) => {
      device.choose = listener;
    },
  },
}));

it('keeps the address of the latest shortcut, and offers shortcuts once somebody is signed in', () => {
  const shortcuts = [{ id: '0', title: 'مهمة', icon: 'task', params: { href: '/tasks', replace: true } }];
  initQuickActionCapture(shortcuts);
  expect(pendingQuickAction$.peek()).toBe('/patients?new=patient');
  device.choose({ params: { href: '/tasks' } });
  // None of these carries a text address, so the earlier '/tasks' has to survive them.
  for (const params of [null, {}, { href: 5 }]) device.choose({ params });
  expect(pendingQuickAction$.peek()).toBe('/tasks');

  // Checked before the signal turns true, to show that initialising alone offers nothing.
  expect(device.declare).not.toHaveBeenCalled();
  authenticatedAppReady$.set(true);
  expect(device.declare).toHaveBeenCalledExactlyOnceWith(shortcuts);
});
