/*
 * Exercises the session hooks against a real query client and tRPC client, whose only link answers
 * from mocks instead of a network. Cache updates, retries and the second-factor prompt thus run as
 * they do in the application, and the tests mostly judge them by how often each mock was called.
 * Those counts include the first load made by openList or by rendering Devices, so changing the
 * retry limit in useSignedInSessions changes several expected numbers.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { createTRPCClient, TRPCClientError } from '@trpc/client';
import { observable } from '@trpc/server/observable';
import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useRefreshSignedInSessionsWhen } from '#/components/deviceLink/useRefreshSignedInSessionsWhen';
import { StepUpProvider } from '#/components/permissions/stepUp';
import { TRPCProvider } from '#/library/signedIn/useTRPC';
import { SignedInDevicesStatus } from './SignedInDevicesStatus';
import { useRevokeSession } from './useRevokeSession';
import { useSignedInSessions } from './useSignedInSessions';

vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => null }));

/**
 * TRPCClientError takes its data from the result's error, and that is where the code has to be for
 * a refusal to be recognised. An error built without a result has no data, and so stands for a
 * server that never answered.
 */
const refusal = (code: string) => new TRPCClientError(code, { result: { error: { data: { code } } } } as never);
const list = vi.fn<() => Promise<unknown>>();
const revoke = vi.fn<() => Promise<unknown>>();
const requestStepUp = vi.fn<() => Promise<boolean>>();
const procedures: Record<string, () => Promise<unknown>> = { 'sessions.list': list, 'sessions.revoke': revoke };

const trpcClient = createTRPCClient<never>({
  links: [
    () =>
      ({ op }) =>
        observable((observer) => {
          // A path that isn't in procedures emits nothing, so such a call would stay pending
          // rather than fail.
          procedures[op.path]?.().then(
            (data) => {
              observer.next({ result: { type: 'data', data } });
              observer.complete();
            },
            (error) => observer.error(error),
          );
        }),
  ],
});

let queryClient: QueryClient;
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <TRPCProvider trpcClient={trpcClient} queryClient={queryClient}>
      <StepUpProvider request={requestStepUp}>{children}</StepUpProvider>
    </TRPCProvider>
  </QueryClientProvider>
);

beforeEach(() => {
  // A new client for each test keeps cached lists apart, and the short delay lets the retries
  // finish within the time that waitFor allows.
  queryClient = new QueryClient({ defaultOptions: { queries: { retryDelay: 1 } } });
  list.mockReset().mockResolvedValue([{ id: 'phone' }, { id: 'tablet' }]);
  revoke.mockReset().mockResolvedValue({ endedAt: 'now' });
  requestStepUp.mockReset().mockResolvedValue(true);
});
afterEach(() => void vi.useRealTimers());

const openList = async () => {
  const { result } = renderHook(() => ({ list: useSignedInSessions(), revoke: useRevokeSession().revoke }), {
    wrapper,
  });
  await waitFor(() => expect(result.current.list.isPending).toBe(false));
  return result;
};

it('marks a device that was signed out, though the list cannot be loaded again', async () => {
  const { current } = await openList();
  list.mockRejectedValue(new Error('offline'));
  await act(() => current.revoke('phone'));
  // One call from opening the list, then three for the reload: its first attempt and two retries.
  await waitFor(() => expect(list).toHaveBeenCalledTimes(4));
  const [[, sessions] = []] = queryClient.getQueriesData({});
  expect(sessions).toEqual([{ id: 'phone', endedAt: 'now' }, { id: 'tablet' }]);
});

it('treats a device that is signed out already as a success, and loads the list again', async () => {
  const { current } = await openList();
  revoke.mockRejectedValue(refusal('NOT_FOUND'));
  await act(() => current.revoke('phone'));
  await waitFor(() => expect(list).toHaveBeenCalledTimes(2));
});

it.each(['FORBIDDEN', 'PRECONDITION_REQUIRED'])('after %s, tries once more with a second factor', async (code) => {
  const { current } = await openList();
  revoke.mockRejectedValueOnce(refusal(code));
  await act(() => current.revoke('phone'));
  expect(revoke).toHaveBeenCalledTimes(2);

  // From here on the refusal is permanent, so the second attempt fails too and its error reaches
  // the caller: two more calls, four in total.
  revoke.mockRejectedValue(refusal(code));
  await act(() => expect(current.revoke('phone')).rejects.toMatchObject({ data: { code } }));
  expect(revoke).toHaveBeenCalledTimes(4);

  // A declined second factor ends it after the first attempt, hence five calls and not six.
  requestStepUp.mockResolvedValue(false);
  await act(() => expect(current.revoke('phone')).rejects.toMatchObject({ name: 'StepUpCancelledError' }));
  expect(revoke).toHaveBeenCalledTimes(5);
});

function Devices() {
  const { data, refetch, ...state } = useSignedInSessions();
  return data ? (
    <Text>{data.length} devices</Text>
  ) : (
    <SignedInDevicesStatus {...state} onRetry={() => void refetch()} />
  );
}

it('loads a refused list again only after the second factor', async () => {
  list.mockRejectedValue(refusal('FORBIDDEN'));
  // Only the first prompt is declined; the second click falls back to the true that beforeEach
  // set.
  requestStepUp.mockResolvedValueOnce(false);
  render(<Devices />, { wrapper });
  const prove = await screen.findByTestId('signed-in-devices-step-up');
  await userEvent.click(prove);
  // Still one call: a refusal that needs a second factor isn't retried automatically, and the
  // cancelled prompt didn't reload the list.
  expect(list).toHaveBeenCalledOnce();
  list.mockResolvedValue([{ id: 'phone' }]);
  await userEvent.click(prove);
  await screen.findByText('1 devices');
});

it.each([
  ['the server fails', refusal('INTERNAL_SERVER_ERROR'), 'حاول مرة أخرى'],
  ['there is no network', new TRPCClientError('Failed to fetch'), 'اتصالك بالإنترنت'],
])('says after three attempts that %s, and tries again on request', async (_, error, message) => {
  list.mockRejectedValue(error);
  render(<Devices />, { wrapper });
  expect((await screen.findByRole('alert')).textContent).toContain(message);
  expect(list).toHaveBeenCalledTimes(3);
  list.mockResolvedValue([{ id: 'phone' }]);
  await userEvent.click(screen.getByTestId('signed-in-devices-retry'));
  await screen.findByText('1 devices');
});

it('reloads the list at once after a device was let in, and once more if that is still shown', async () => {
  await openList();
  // Timers are faked only after openList, whose waitFor needs real time to pass.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const refreshes = vi.spyOn(queryClient, 'invalidateQueries');
  const { rerender, unmount } = renderHook(({ isDue }) => useRefreshSignedInSessionsWhen(isDue), {
    wrapper,
    initialProps: { isDue: false },
  });
  vi.advanceTimersByTime(9000);
  expect(refreshes).not.toHaveBeenCalled();
  rerender({ isDue: true });
  expect(refreshes).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(5000);
  expect(refreshes).toHaveBeenCalledTimes(2);
  rerender({ isDue: false });
  rerender({ isDue: true });
  // Unmounting drops the second refresh that was pending, so the count ends at three: two from the
  // first time it was due, one from the next.
  unmount();
  vi.advanceTimersByTime(9000);
  expect(refreshes).toHaveBeenCalledTimes(3);
});
