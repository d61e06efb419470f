/*
 * Checks that both steps of deleting an account fail visibly without a network and are not kept
 * for later. The tRPC client is replaced by two mock procedures that reject, while the real
 * mutation code of `RequestState` runs against them. Each test shows the component, goes offline,
 * acts, waits for the error text, and goes online again to see that no second call follows.
 */
import { onlineManager } from '@tanstack/react-query';
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { RequestState } from './RequestState';

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use mocks that are created
 * through `vi.hoisted`.
 */
const server = vi.hoisted(() => ({ requestDeletion: vi.fn(), confirmDeletion: vi.fn() }));
vi.mock('#/library/signedIn/useTRPC', () => {
  // Spreads the component's own options into the result, so its `networkMode` reaches
  // `useMutation`; the tests depend on that option.
  const procedure = (mutationFn: () => unknown) => ({
    mutationOptions: (options: object) => ({ mutationFn, ...options }),
  });
  return {
    useTRPC: () => ({
      account: {
        deletionStatus: { queryFilter: () => ({ queryKey: ['account.deletionStatus'] }) },
        requestDeletion: procedure(server.requestDeletion),
        confirmDeletion: procedure(server.confirmDeletion),
      },
    }),
  };
});

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // With a rejection as the default, a call that does go out still ends in the error text.
  for (const call of Object.values(server)) call.mockReset().mockRejectedValue(new Error('Failed to fetch'));
  clinic = await openTestClinic();
});
afterEach(async () => {
  // `onlineManager` is shared by the whole module, so a test that fails while offline would
  // otherwise leave the next one offline.
  onlineManager.setOnline(true);
  await clinic.close();
});

/**
 * Goes offline only after the component is shown, so opening the clinic isn't affected.
 */
const showOffline = async (awaitingCode: boolean) => {
  const user = await clinic.show(
    <RequestState soleOwnedOrganizations={[]} blockedReason={null} awaitingCode={awaitingCode} />,
  );
  onlineManager.setOnline(false);
  return user;
};

it('says without a network that the deletion was not requested, and does not request it later', async () => {
  const user = await showOffline(false);
  await user.click(screen.getByTestId('delete-account-request'));
  await screen.findByText(/تعذّر إرسال الطلب/);
  onlineManager.setOnline(true);
  // The one call is the failed attempt made offline. A paused mutation would have shown no error
  // above.
  expect(server.requestDeletion).toHaveBeenCalledOnce();
});

it('says without a network that the deletion was not confirmed, and does not confirm it later', async () => {
  const user = await showOffline(true);
  await user.type(screen.getByTestId('delete-account-code'), '123456');
  await user.click(screen.getByTestId('delete-account-confirm'));
  await screen.findByText(/تعذّر إرسال الطلب/);
  onlineManager.setOnline(true);
  expect(server.confirmDeletion).toHaveBeenCalledOnce();
});
