/*
 * Checks with fake time that sending a message fails, rather than hangs, when the session never
 * arrives.
 */
import { expect, it, vi } from 'vitest';
import { getSupportClient } from './getSupportClient';

vi.mock('../session/supportSession', () => ({
  // This promise never settles, so only a time limit can end the wait.
  getSupportSession: () => new Promise(() => {}),
  endSupportSession: () => {},
}));

it('does not leave a message waiting for a session that never comes', async () => {
  vi.useFakeTimers();
  // The catch is attached before time moves on, so the rejection is never unhandled.
  const failure = getSupportClient()
    .sendMessage('a', 'مرحبًا')
    .catch(({ name }) => name);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await failure).toBe('SupportUnavailableError');
  vi.useRealTimers();
});
