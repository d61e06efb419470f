/*
 * Drives the bridge with a simulated hinge and checks what reaches `devicePosture$`. The mocked
 * device has a current posture for the first read and a set of listeners for later reports. The
 * steps go from no report to half opened, split, and flat again, then unmount.
 */
import { cleanup, render } from '@testing-library/react';
import { act } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import type { NativePosture } from '#/device/posture';
import { UNKNOWN_POSTURE } from '#/device/posture/NativePosture';
import { DevicePostureBridge } from './DevicePostureBridge';
import { devicePosture$ } from './devicePosture';

/**
 * `vi.mock` calls are lifted above the imports, and `vi.hoisted` lifts this object along with
 * them, so the mock and the test share it.
 */
const device = vi.hoisted(() => ({
  current: {} as NativePosture,
  listeners: new Set<(posture: NativePosture) => void>(),
}));
vi.mock('#/device/posture', () => ({
  getCurrentPosture: () => device.current,
  addPostureListener: (listener: (posture: NativePosture) => void) => {
    device.listeners.add(listener);
    return () => device.listeners.delete(listener);
  },
}));
afterEach(cleanup);

it('follows the hinge from the start until it goes, and remembers that there is one', () => {
  device.current = UNKNOWN_POSTURE;
  const { unmount } = render(<DevicePostureBridge />);
  expect(devicePosture$.get()).toEqual({ posture: 'continuous', segments: 1, isFoldable: false });

  const report = (change: Partial<NativePosture>) =>
    act(() => {
      // Null stands for a device that doesn't say whether it folds, which leaves
      // `setDevicePosture` to work it out from the posture, the segments and what it already
      // holds.
      for (const listener of device.listeners) listener({ ...UNKNOWN_POSTURE, isFoldable: null, ...change });
    });
  report({ state: 'HALF_OPENED' });
  expect(devicePosture$.get()).toEqual({ posture: 'folded', segments: 1, isFoldable: true });
  // Posture and segments are independent: a flat device whose hinge separates the screen is
  // 'continuous' with 2 segments.
  report({ state: 'FLAT', isSeparating: true });
  expect(devicePosture$.get()).toEqual({ posture: 'continuous', segments: 2, isFoldable: true });
  // Nothing in this report points to a hinge, so `isFoldable` can be true only because the earlier
  // value was kept.
  report({ state: 'FLAT' });
  expect(devicePosture$.get()).toEqual({ posture: 'continuous', segments: 1, isFoldable: true });
  unmount();
  // An empty set shows that the effect returned the unsubscribe function; otherwise the listener
  // would outlive the component.
  expect(device.listeners.size).toBe(0);
});
