/*
 * Runs the address providers against a fake router whose whole state is one observable, so that
 * setting it stands for navigation and every hook that reads it renders again. The tests share
 * that observable: the first one starts from its initial value, the later ones set the address
 * they need before they render. They check when a page reads the address, when it falls back on
 * what it remembers, and when it leaves the address alone.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { timeZone$ } from '#/library/locale/deviceLocale';
import { EmbeddedAddress, PageAddress, usePagePath } from './address';
import { createListParser, parseAsString, parseDateOnlyStringAsDateISOString } from './parsers';
import { useUrlState } from './useUrlState';

type Address = { pathname: string; params: Record<string, string | undefined> };
const address$ = observable<Address>({ pathname: '/patients/rana/treatments', params: {} });
const setParams = (changed: Address['params']) =>
  address$.set(({ pathname, params }) => ({ pathname, params: { ...params, ...changed } }));
/**
 * One object for all renders, as the callbacks in PageAddress depend on the router's identity. The
 * mock below reads it only when a hook runs, so it may be defined here although vi.mock is
 * hoisted.
 */
const router = { setParams };

vi.mock('expo-router', () => ({
  // A layout gets only the parameters of its own path.
  useLocalSearchParams: () => ({ patientId: 'rana' }),
  useGlobalSearchParams: () => useValue(address$).params,
  usePathname: () => useValue(address$).pathname,
  useRouter: () => router,
  useIsFocused: () => true,
}));

const parsers = { status: createListParser(parseAsString) };
const useStatuses = () => useUrlState(parsers, 'clinic');

it('keeps the filters of a page in the address, and remembers them while another page has it', async () => {
  const { result } = renderHook(useStatuses, {
    wrapper: ({ children }) => <PageAddress basePath="/patients/rana">{children}</PageAddress>,
  });
  // No timer has run since the first render, so PageAddress still counts as just opened and puts
  // the change off.
  act(() => result.current[1]({ status: ['open'] }));
  // The filter gets there in a moment: a page that was just opened has no route for its tab yet.
  expect(address$.peek().params).toEqual({});
  await waitFor(() => expect(result.current[0].status).toEqual(['open']));
  // The page's own timer was started before that of the first change, so it has run by now and
  // this change reaches the address at once, without waiting.
  act(() => result.current[1]({ status: ['done'] }));
  expect(address$.peek().params).toEqual({ status: 'done' });
  expect(result.current[0].status).toEqual(['done']);
  // Begins with the same characters as the base path but is another page: paths are compared with
  // a closing slash. The filter of that page must not show up here.
  act(() => address$.set({ pathname: '/patients/rana-2', params: { status: 'open' } }));
  expect(result.current[0].status).toEqual(['done']);
  // Back on its own path, the page takes the address as it is, even when that has no filter, and
  // drops what it remembered.
  act(() => address$.set({ pathname: '/patients/rana', params: {} }));
  expect(result.current[0].status).toBeNull();
});

const drawn = vi.fn();
function Page() {
  drawn();
  return usePagePath();
}

it('does not draw a covered page again when another page gets the address', () => {
  const open = (pathname: string) => act(() => address$.set({ pathname, params: {} }));
  open('/patients/rana/documents');
  render(
    <PageAddress basePath="/patients/rana">
      <Page />
    </PageAddress>,
  );
  // Forgets the first drawing, so that only those caused by navigation count.
  drawn.mockClear();
  open('/patients/rana-2/treatments');
  open('/appointments');
  expect(drawn).not.toHaveBeenCalled();
  open('/patients/rana/appointments');
  expect(screen.getByText('/patients/rana/appointments')).toBeTruthy();
});

it('keeps the filters of a page in a panel out of the address', () => {
  address$.set({ pathname: '/appointments', params: { status: 'open' } });
  const { result } = renderHook(useStatuses, { wrapper: EmbeddedAddress });
  expect(result.current[0].status).toBeNull();
  act(() => result.current[1]({ status: ['done'] }));
  expect(result.current[0].status).toEqual(['done']);
  expect(address$.peek().params).toEqual({ status: 'open' });
});

const home = timeZone$.peek();
// Applies to all tests of the file, wherever it stands.
afterEach(() => {
  vi.unstubAllEnvs();
  timeZone$.set(home);
});

it('reads a day in the address as the same day when the device has come to another time zone', () => {
  // Both are needed: TZ changes how Node's Date reckons local time, and the observable announces
  // the move to whatever is already rendered.
  const arriveIn = (zone: string) => {
    vi.stubEnv('TZ', zone);
    timeZone$.set(zone);
  };
  arriveIn('Asia/Damascus');
  address$.set({ pathname: '/patients/rana', params: { from: '2025-03-01' } });
  const days = { from: parseDateOnlyStringAsDateISOString };
  const { result } = renderHook(() => useUrlState(days), {
    wrapper: ({ children }) => <PageAddress basePath="/patients/rana">{children}</PageAddress>,
  });
  // Midnight of 1 March in Damascus, three hours ahead of UTC. In Berlin, one hour ahead, the same
  // day begins at 23:00 UTC, while the text in the address stays as it was.
  expect(result.current[0].from).toBe('2025-02-28T21:00:00.000Z');
  act(() => arriveIn('Europe/Berlin'));
  expect(result.current[0].from).toBe('2025-02-28T23:00:00.000Z');
});
