/*
 * Checks that a listener which throws doesn't keep the event from the next one: the broken one
 * subscribes first, and a Set is walked in insertion order.
 */
import { expect, it, vi } from 'vitest';
import { createEngineEventBus } from './createEngineEventBus';

it('calls every listener until it unsubscribes, also after one that throws', () => {
  const { emit, subscribe } = createEngineEventBus();
  const event = { type: 'cache:quota_exceeded', recovered: true, requestedBytes: 5 } as const;
  const listener = vi.fn();
  subscribe(() => {
    throw new Error('broken');
  });
  const leave = subscribe(listener);
  emit(event);
  leave();
  emit(event);
  expect(listener.mock.calls).toEqual([[event]]);
});
