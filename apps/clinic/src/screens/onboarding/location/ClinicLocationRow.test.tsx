/*
 * Tests the location row with the device's position and the reverse geocoding replaced by mocks,
 * and the map style hook with a stubbed `fetch`. The row's tests press the GPS button and look at
 * the messages shown or the calls of `onChange`. Each test gets a newly opened test clinic, which
 * is closed afterwards.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { ClinicLocationRow } from './ClinicLocationRow';
import { useArabicMapStyle } from './useArabicMapStyle';

/**
 * Vitest moves `vi.mock` above the imports, so what its factories use must be hoisted as well. The
 * object is mutable so that a test can change the theme between renders.
 */
const theme = vi.hoisted(() => ({ current: 'light' }));
vi.mock('#/library/theme/themeMode', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  useResolvedTheme: () => theme.current,
}));
const phone = vi.hoisted(() => ({ locate: vi.fn(), reverseGeocode: vi.fn() }));
vi.mock('#/library/signedIn/useTRPC', () => ({
  useTRPC: () => ({
    onboarding: { reverseGeocode: { queryOptions: () => ({ queryKey: ['place'], queryFn: phone.reverseGeocode }) } },
  }),
}));
vi.mock('#/components/camera/useDeviceKind', () => ({ useDeviceKind: () => 'phone' }));
vi.mock('#/device/location', () => ({ getCurrentLocation: phone.locate }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  vi.unstubAllGlobals();
  // Clears the calls too; otherwise the next case's wait for a geocoding call would be met by the
  // previous one.
  phone.reverseGeocode.mockReset();
  await clinic.close();
});

const row = { country: 'JO', city: 'جرش', hintedCountry: null, offered: ['JO', 'SY'], value: null, gender: null };

it('shows the server’s error on the place, also after the phone refused to tell its position', async () => {
  phone.locate.mockResolvedValue({ kind: 'denied' });
  const user = await clinic.show(<ClinicLocationRow {...row} onChange={() => {}} error="في سوريا، لا في الأردن" />);
  await user.click(screen.getByTestId('clinic-location-gps'));
  await screen.findByText('لم نحصل على إذن الوصول إلى موقعك.');
  screen.getByText('في سوريا، لا في الأردن');
});

it.each([
  ['ignores another place than the chosen one', { country: 'SY', city: 'دمشق' }, 0],
  ['still saves the chosen place', { country: 'JO', city: 'جرش' }, 1],
])('%s if the user left the step before it was found', async (_name, place, changes) => {
  // Replaced by the promise's `resolve`, so the test decides when the place is found: after the
  // row has been unmounted.
  let answer = (_place: object) => {};
  phone.locate.mockResolvedValue({ kind: 'ok', center: [36, 33], altitude: null });
  phone.reverseGeocode.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const onChange = vi.fn();
  const user = await clinic.show(<ClinicLocationRow {...row} onChange={onChange} />);
  await user.click(screen.getByTestId('clinic-location-gps'));
  await waitFor(() => expect(phone.reverseGeocode).toHaveBeenCalled());
  // Unmounting runs the row's effect cleanup, which records جرش in JO as the place when left. Only
  // an answer equal to that may still be saved.
  cleanup();
  await act(async () => answer(place));
  // Gives the row time to handle the answer. Without the wait, the case that expects 0 calls could
  // pass before an unwanted call was made.
  await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
  expect(onChange).toHaveBeenCalledTimes(changes);
});

it("keeps the map's style when that of another theme can't be loaded", async () => {
  // Only the style whose address contains "dark" fails, so the light one is loaded before the
  // theme changes.
  const get = vi.fn(async (address: string) =>
    address.includes('dark') ? new Response('', { status: 500 }) : Response.json({ name: 'light', layers: [] }),
  );
  vi.stubGlobal('fetch', get);
  // Failed queries are retried by default with growing pauses; 1 ms between tries lets the error
  // arrive within `waitFor`.
  const queryClient = new QueryClient({ defaultOptions: { queries: { retryDelay: 1 } } });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  const { result, rerender } = renderHook(useArabicMapStyle, { wrapper });
  await waitFor(() => expect(result.current.data).toMatchObject({ name: 'light' }));
  theme.current = 'dark';
  rerender();
  await waitFor(() => expect(result.current.isError).toBe(true));
  // The error and the earlier style must be there together, since the map stays up as long as
  // there is data.
  expect(result.current.data).toMatchObject({ name: 'light' });
});
