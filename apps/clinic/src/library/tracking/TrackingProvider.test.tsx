/*
 * Runs the tracking provider against a fake analytics client and follows one session from first
 * render to unmount. The client must not be loaded until the application is ready; then the user
 * is identified and the screen reported, once each, and unmounting resets the client.
 */
import { act, render, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from '../locale/LocaleProvider';
import { session$ } from '../session/state';
import { queryClient } from '../signedIn/queryClient';
import { authenticatedAppReady$ } from '../startup/authenticatedAppReady';
import { UserProvider } from '../user/userContext';
import { TrackingProvider } from './TrackingProvider';

/**
 * Hoisted, because `vi.mock` is moved above the imports and its factory needs these objects.
 */
const client = vi.hoisted(() => ({
  identify: vi.fn(),
  group: vi.fn(),
  screen: vi.fn().mockImplementation(() => {
    // The test still expects identification and reset to work although each screen report throws.
    throw new Error('a client that fails disturbs nobody');
  }),
  reset: vi.fn(),
  onFeatureFlags: vi.fn().mockReturnValue(() => {}),
}));
const load = vi.hoisted(() => vi.fn(async () => client));
vi.mock('../analytics/getAnalyticsClient', () => ({ getAnalyticsClient: load }));

const userId = '2f8ea472-993c-422f-b677-7da373bcf472';
const user = {
  userId,
  isUserFetching: false,
  profileId: null,
  profile: null,
  isProfileFetching: false,
  refetchProfile: () => {},
  onboardingCompleted: true,
};

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so `screen` goes on throwing.
  vi.clearAllMocks();
  queryClient.clear();
});

it('says who uses the application once the first screen stands, and each screen once', async () => {
  session$.set({ user: { id: userId, email: ' ', phone: '' } } as never);
  // Two providers are nested, one outside the user's context and one within; the single calls
  // expected below show that they don't report twice.
  const page = render(
    <LocaleProvider locale="ar-SY">
      <TrackingProvider isTopLevel>
        <UserProvider value={user}>
          <TrackingProvider isTopLevel>{null}</TrackingProvider>
        </UserProvider>
      </TrackingProvider>
    </LocaleProvider>,
  );
  expect(load).not.toHaveBeenCalled();
  act(() => authenticatedAppReady$.set(true));
  await waitFor(() => expect(client.identify).toHaveBeenCalledOnce());

  const [id, person] = client.identify.mock.calls[0] ?? [];
  expect(id).toBe(userId);
  expect(person).toMatchObject({ environment: 'production', organizationId: null });
  // The session has email and phone fields, yet neither may reach the analytics client.
  for (const absent of ['email', 'phone', 'name']) expect(person).not.toHaveProperty(absent);
  // The route's pattern is reported, not the id of a patient.
  expect(client.screen.mock.calls).toEqual([['/patients/[patientId]']]);
  expect(client.reset).not.toHaveBeenCalled();

  page.unmount();
  expect(client.reset).toHaveBeenCalledOnce();
});
