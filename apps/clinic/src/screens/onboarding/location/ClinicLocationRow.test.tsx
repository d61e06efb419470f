import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { renderHook, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '../../../../test/openTestClinic';
import { ClinicLocationRow } from './ClinicLocationRow';
import { useArabicMapStyle } from './useArabicMapStyle';

const theme = vi.hoisted(() => ({ current: 'light' }));
vi.mock('../../../library/theme/themeMode', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  useResolvedTheme: () => theme.current,
}));
vi.mock('../../../library/signedIn/useTRPC', () => ({ useTRPC: () => ({}) }));
vi.mock('../../../components/camera/useDeviceKind', () => ({ useDeviceKind: () => 'phone' }));
vi.mock('../../../device/location', () => ({ getCurrentLocation: async () => ({ kind: 'denied' }) }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await clinic.close();
});

it('says what the server has against the place, also after the phone refused its own', async () => {
  const user = await clinic.show(
    <ClinicLocationRow
      {...{ country: 'JO', hintedCountry: null, offered: ['JO', 'SY'], value: null, gender: null }}
      onChange={() => {}}
      error="في سوريا، لا في الأردن"
    />,
  );
  await user.click(screen.getByTestId('clinic-location-gps'));
  await screen.findByText('لم نحصل على إذن الوصول إلى موقعك.');
  screen.getByText('في سوريا، لا في الأردن');
});

it("keeps a map on the screen when another theme's looks don't come", async () => {
  const get = vi.fn(async (address: string) =>
    address.includes('dark') ? new Response('', { status: 500 }) : Response.json({ name: 'light', layers: [] }),
  );
  vi.stubGlobal('fetch', get);
  const queryClient = new QueryClient({ defaultOptions: { queries: { retryDelay: 1 } } });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  const { result, rerender } = renderHook(useArabicMapStyle, { wrapper });
  await waitFor(() => expect(result.current.data).toMatchObject({ name: 'light' }));
  theme.current = 'dark';
  rerender();
  await waitFor(() => expect(result.current.isError).toBe(true));
  expect(result.current.data).toMatchObject({ name: 'light' });
});
