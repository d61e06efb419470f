/*
 * Tests which content the console's frame shows for a session, and how often the step-up guard
 * asks for a factor and runs the change. Both tests sign in by writing a made-up token to the
 * shared `session$`, so it has to be emptied after each case.
 */
import { cleanup, render, renderHook, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { StepUpProvider } from '#/components/permissions/stepUp';
import { Text } from '#/components/Text';
import { session$ } from '#/library/session/state';
import { SuperadminScreen } from './SuperadminScreen';
import { usePlatformStepUp } from './usePlatformStepUp';

const signIn = (aal: 'aal1' | 'aal2', factorAgeMinutes = 0) => {
  // Claims count in whole seconds, while Date.now() counts milliseconds. An age of 6 minutes puts
  // the factor 360 seconds back.
  const timestamp = Math.floor(Date.now() / 1000) - factorAgeMinutes * 60;
  // The claims are the middle one of the token's three parts, so the parts around them can be
  // plain fillers.
  const claims = btoa(JSON.stringify({ aal, amr: [{ method: 'totp', timestamp }] }));
  session$.set({ access_token: `x.${claims}.x`, user: { factors: [{ status: 'verified' }] } } as never);
};
afterEach(() => {
  cleanup();
  session$.set(undefined as never);
});

it.each([
  ['aal1', false, 'هذا القسم يتطلّب التحقق بخطوتين'],
  ['aal1', true, 'هذا القسم يتطلّب التحقق بخطوتين'],
  ['aal2', false, 'الدخول غير مُصرّح لك'],
  ['aal2', true, 'المحتوى'],
] as const)('shows at %s, allowed %s: %s', (aal, allowed, shown) => {
  signIn(aal);
  render(
    <SuperadminScreen title="صفحة" allowed={allowed}>
      <Text>المحتوى</Text>
    </SuperadminScreen>,
  );
  expect(screen.getByText(shown)).toBeTruthy();
  // Also proves that the page's content is absent in the refused cases: queryByText gives null
  // where getByText would throw.
  expect(screen.queryByText('المحتوى') !== null).toBe(shown === 'المحتوى');
});

// A factor given just now passes without a question, one of six minutes ago leads to exactly one.
// If that question is declined, the outcome has no `result` and the change is never called.
it.each([
  [0, true, 0, { ran: true, result: 'published' }],
  [6, true, 1, { ran: true, result: 'published' }],
  [6, false, 1, { ran: false }],
])(
  'with a factor of %i minutes ago, and a new one given: %s, asks %i times',
  async (age, isProven, questions, outcome) => {
    signIn('aal2', age);
    const ask = vi.fn(async () => isProven);
    const publish = vi.fn(async () => 'published');
    const wrapper = ({ children }: { children: ReactNode }) => (
      <StepUpProvider request={ask}>{children}</StepUpProvider>
    );
    const { result } = renderHook(() => usePlatformStepUp({ on: 'system_alerts', action: 'create' }), { wrapper });
    expect(await result.current.guard(publish)).toEqual(outcome);
    expect(ask).toHaveBeenCalledTimes(questions);
    expect(publish).toHaveBeenCalledTimes(outcome.ran ? 1 : 0);
  },
);
