import { expect, it, vi } from 'vitest';
import { createEngineEventBus } from './createEngineEventBus';

it('reaches every listener, also after one that fails, until it leaves', () => {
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
