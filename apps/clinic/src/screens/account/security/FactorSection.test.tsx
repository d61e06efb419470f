import type { Factor } from '@supabase/auth-js';
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { FactorSection } from './FactorSection';

vi.mock('#/library/tracking/useTracking', () => ({ useTracking: () => ({ trackEvent: vi.fn() }) }));

afterEach(() => act(() => isOfflineModeForced$.set(false)));

it('lets an unverified factor be activated and removed only with a network', async () => {
  const begun = { id: 'a', factor_type: 'totp', status: 'unverified', created_at: new Date().toISOString() } as Factor;
  const onOpen = vi.fn();
  render(<FactorSection factors={[begun]} reload={vi.fn()} onOpen={onOpen} />);
  const removal = () => screen.queryByRole('button', { name: /^إلغاء هذه الطريقة/ });
  expect(removal()).not.toBeNull();
  await userEvent.click(screen.getByText('تطبيق المصادقة'));
  expect(onOpen).toHaveBeenCalledWith({ resume: begun });

  act(() => isOfflineModeForced$.set(true));
  expect(removal()).toBeNull();
  await userEvent.click(screen.getByText('تطبيق المصادقة'));
  expect(onOpen).toHaveBeenCalledTimes(1);
});
