/*
 * Checks with fake timers and a fake application state that a request draws at most once, whether
 * the delay ends, people leave, or they are away already.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { drawSoon } from './drawSoon';

const device = vi.hoisted(() => ({ state: 'active', listeners: new Set<(state: string) => void>() }));
vi.mock('../appState', () => ({
  appState: {
    current: () => device.state,
    subscribe: (listener: (state: string) => void) => {
      device.listeners.add(listener);
      return () => device.listeners.delete(listener);
    },
  },
}));

const leave = () => {
  device.state = 'background';
  for (const listener of device.listeners) listener(device.state);
};

const draw = vi.fn();
beforeEach(() => {
  vi.useFakeTimers();
  draw.mockClear();
  device.state = 'active';
});
afterEach(() => void vi.useRealTimers());

it('draws once after a while, unless that is cancelled', () => {
  drawSoon(draw, 1000);
  const cancel = drawSoon(draw, 1000);
  cancel();
  expect(draw).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(draw).toHaveBeenCalledOnce();
  // The drawn request and the cancelled one must both unsubscribe, or listeners would pile up.
  expect(device.listeners.size).toBe(0);
});

it('needs no timer when people leave the application, nor while they are away', async () => {
  drawSoon(draw, 1000);
  leave();
  expect(draw).toHaveBeenCalledOnce();
  drawSoon(draw, 1000);
  // The caller can keep the function that cancels before anything is drawn.
  expect(draw).toHaveBeenCalledOnce();
  // The draw waits in a microtask, so this lets it run although the clock stands still.
  await Promise.resolve();
  expect(draw).toHaveBeenCalledTimes(2);
  // Neither request may have left a timer that draws a third time.
  vi.advanceTimersByTime(1000);
  expect(draw).toHaveBeenCalledTimes(2);
});
