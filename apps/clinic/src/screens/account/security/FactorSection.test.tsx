/*
 * Renders the list of second factors with one unfinished authenticator-app factor and checks what
 * can be done with it. One case switches the app to offline mode while the list is mounted; the
 * other has the removal refused. The alert is mocked to confirm at once, so a click on the removal
 * button leads directly to the request.
 */
import { AuthApiError, type Factor } from '@supabase/auth-js';
import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { FactorSection } from './FactorSection';

vi.mock('#/library/tracking/useTracking', () => ({ useTracking: () => ({ trackEvent: vi.fn() }) }));
const mfa = vi.hoisted(() => ({ unenroll: vi.fn() }));
vi.mock('#/library/session/supabase', () => ({ supabase$: { peek: () => ({ auth: { mfa } }) } }));
// Presses the last button immediately, which relies on the confirming action being listed last.
vi.mock('#/device/alert', () => ({
  showAlert: (_title: string, _text: string, buttons: { onPress?: () => void }[]) => buttons.at(-1)?.onPress?.(),
}));

const wrapper = ({ children }: { children: ReactNode }) => <LocaleProvider locale="ar-SY">{children}</LocaleProvider>;

// The offline switch is a module-wide value that would leak into the next case. Resetting it
// inside act lets components that are still mounted render the change.
afterEach(() => act(() => isOfflineModeForced$.set(false)));

it('lets an unverified factor be activated and removed only with a network', async () => {
  const begun = { id: 'a', factor_type: 'totp', status: 'unverified', created_at: new Date().toISOString() } as Factor;
  const onOpen = vi.fn();
  render(<FactorSection factors={[begun]} reload={vi.fn()} onOpen={onOpen} />, { wrapper });
  // A function, so that each check queries the current screen and not an element found before the
  // switch.
  const removal = () => screen.queryByRole('button', { name: /^إلغاء هذه الطريقة/ });
  expect(removal()).not.toBeNull();
  await userEvent.click(screen.getByText('تطبيق المصادقة'));
  expect(onOpen).toHaveBeenCalledWith({ resume: begun });

  act(() => isOfflineModeForced$.set(true));
  expect(removal()).toBeNull();
  await userEvent.click(screen.getByText('تطبيق المصادقة'));
  // Still the single call from before: the click made offline opened nothing.
  expect(onOpen).toHaveBeenCalledTimes(1);
});

it('reads the factors anew when one could not be removed: it may be gone already', async () => {
  const begun = { id: 'a', factor_type: 'totp', status: 'unverified', created_at: new Date().toISOString() } as Factor;
  // Resolves with an error, as the auth client does, so this covers the returned failure and not a
  // rejected promise.
  mfa.unenroll.mockResolvedValue({ data: null, error: new AuthApiError('', 404, 'mfa_factor_not_found') });
  const reload = vi.fn();
  render(<FactorSection factors={[begun]} reload={reload} onOpen={vi.fn()} />, { wrapper });
  await userEvent.click(screen.getByRole('button', { name: /^إلغاء هذه الطريقة/ }));
  await waitFor(() => expect(reload).toHaveBeenCalledOnce());
});
