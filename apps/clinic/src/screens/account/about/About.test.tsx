/*
 * Renders the page in a test clinic and checks the analytics switch: what it shows for each
 * consent state, and what pressing it stores. The consent observables are shared by the whole
 * module, so they are set back after each test.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { analyticsOptOut$ } from '#/library/analytics/analyticsChoice';
import { consentGate$, nativeConsentRecord$ } from '#/library/analytics/consent';
import { openTestClinic } from '#test/openTestClinic';
import { About } from './About';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  consentGate$.set('pending');
  nativeConsentRecord$.set({});
  analyticsOptOut$.set(false);
});

// Columns: consent gate, opt-out, expected switch. Only a refusal or a blocked gate turns it off;
// a pending gate doesn't.
it.each([
  ['pending', false, 'true'],
  ['allowed', false, 'true'],
  ['allowed', true, 'false'],
  ['blocked', false, 'false'],
] as const)('shows whether use is measured: %s, opted out: %s', async (gate, optOut, isOn) => {
  consentGate$.set(gate);
  analyticsOptOut$.set(optOut);
  await clinic.show(<About />);
  expect(screen.getByTestId('analytics').getAttribute('aria-checked')).toBe(isOn);
});

it('stores a refusal, and replaces it by a later consent', async () => {
  const user = await clinic.show(<About />);
  await user.click(screen.getByTestId('analytics'));
  expect(nativeConsentRecord$.peek().choice).toBe('denied');
  // With the gate blocked as well, the switch is off for two reasons, and the press must still
  // record the consent.
  act(() => consentGate$.set('blocked'));
  await user.click(await screen.findByRole('switch', { checked: false }));
  expect([nativeConsentRecord$.peek().choice, analyticsOptOut$.peek()]).toEqual(['granted', false]);
});
