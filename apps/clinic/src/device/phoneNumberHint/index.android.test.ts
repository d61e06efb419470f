/*
 * Plays two ways in which the request for a number can end, with the library and the application's
 * state mocked.
 */
import { expect, it, vi } from 'vitest';
import { askForPhoneNumber } from './index.android.ts';

/**
 * Mock factories run before the imports, so what they use must be hoisted too.
 */
const requestHint = vi.hoisted(() => vi.fn());
const comeBack = vi.hoisted(() => ({ now: () => {} }));
vi.mock('react-native-otp-verify', () => ({ requestHint }));
vi.mock('../appState', () => ({
  appState: {
    subscribe: (listener: (state: string) => void) => {
      comeBack.now = () => listener('active');
      return () => {};
    },
  },
}));

it('gives the picked number, and none once the system’s sheet was closed', async () => {
  requestHint.mockResolvedValueOnce('+963944123456');
  expect(await askForPhoneNumber()).toBe('+963944123456');
  // Never settles, so only the return to "active" can end the race.
  requestHint.mockReturnValueOnce(new Promise(() => {}));
  const asked = askForPhoneNumber();
  comeBack.now();
  expect(await asked).toBeNull();
});
