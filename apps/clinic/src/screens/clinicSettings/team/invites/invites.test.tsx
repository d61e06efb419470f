/*
 * Renders the list of invitations against a test database, with the server's calls replaced by
 * mocks. Each test inserts rows, shows the screen and then changes data behind its back, calling
 * `clinic.sync()` before it checks what became of the list or of an open dialog.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { ConnectivityProviderBridge } from '#/library/permissions/ConnectivityProviderBridge';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { permissionCheckerOf } from '#test/permissionCheckerOf';
import { Invites } from './Invites';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));
/**
 * `vi.mock` is moved above the imports, so the mocks its factory uses must be created by
 * `vi.hoisted` to exist by then.
 */
const server = vi.hoisted(() => ({ updateDetails: vi.fn(), remove: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({
  trpc: { invite: { updateDetails: { mutate: server.updateDetails }, delete: { mutate: server.remove } } },
}));
// Fixes the reader's gender, so that gendered texts are the same in each run.
vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => 'female' }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // The mocks are shared by all tests; without a reset, the refusal set in one test and the calls
  // counted in another would carry over.
  server.updateDetails.mockReset();
  server.remove.mockReset();
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * Fields passed in are spread last and override the defaults. The e-mail address is made from the
 * id, which gives each invitation its own.
 */
const addInvite = (invite: { id: string; status?: string; created_at?: string; invited_name?: string }) =>
  clinic.insert('user_organization_invites', {
    organization_id: 'clinic',
    status: 'pending',
    roles: '["assistant"]',
    invited_email: `${invite.id}@clinic.test`,
    ...invite,
  });

const show = () =>
  clinic.show(
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      <PermissionCheckerContext value={permissionCheckerOf(['owner', 'doctor'])}>
        <ConnectivityProviderBridge>
          <AbilityCheckerProvider>
            <Invites />
          </AbilityCheckerProvider>
        </ConnectivityProviderBridge>
      </PermissionCheckerContext>
    </UserProvider>,
  );

/**
 * Counts invitations by their menu buttons, since each shown one is expected to have exactly one.
 */
const shownInvites = () => screen.queryAllByTestId(/^invite-menu-/);

it('shows thirty closed invitations, and older ones on request', async () => {
  // Exactly one page: the query asks for 31 rows and gets 30, so there must be no button for older
  // ones.
  for (let day = 1; day <= 30; day++) {
    await addInvite({ id: `closed-${day}`, status: 'rejected', created_at: new Date(2026, 0, day).toISOString() });
  }
  const user = await show();
  await waitFor(() => expect(shownInvites()).toHaveLength(30));
  expect(screen.queryByTestId('older-invites')).toBeNull();

  // The 31st row is the oldest. It isn't listed at first, but its presence brings up the button;
  // after the click all 31 are shown and nothing older is left.
  await addInvite({ id: 'oldest', status: 'rejected', created_at: '2025-01-01T00:00:00Z' });
  await clinic.sync();
  await user.click(await screen.findByTestId('older-invites'));
  await screen.findByTestId('invite-oldest');
  expect(shownInvites()).toHaveLength(31);
  expect(screen.queryByTestId('older-invites')).toBeNull();
});

it('keeps what is being edited when the only invitation is answered meanwhile', async () => {
  await addInvite({ id: 'hala', invited_name: 'هالة' });
  const user = await show();
  await user.click(await screen.findByTestId('invite-menu-hala'));
  await user.click(await screen.findByText('تعديل'));
  await user.type(await screen.findByTestId('edit-invite-name'), ' قبّاني');
  // Needs no condition, because the test has inserted only this one invitation. Once accepted, it
  // belongs to neither the pending nor the closed ones.
  await clinic.db.updateTable('user_organization_invites').set({ status: 'accepted' }).execute();
  await clinic.sync();
  // Waits until the list is empty, to prove that the editor outlives the row it was opened from.
  await screen.findByText('لا دعوات بعد');

  const data = { code: 'BAD_REQUEST', inviteReason: 'answered' };
  // Imitates a refusal by the server: the reason sits in the error's `data`, from which the
  // message expected below is chosen.
  server.updateDetails.mockRejectedValue(new TRPCClientError('refused', { result: { error: { data } } as never }));
  await user.click(screen.getByText('حفظ'));
  await screen.findByText('سبق الرد على هذه الدعوة، فلم يعد تعديلها ممكنًا.');
  // The refusal must not discard what was typed either.
  expect(screen.getByTestId<HTMLInputElement>('edit-invite-name').value).toBe('هالة قبّاني');
});

it('keeps a deleted invitation dimmed until the sync takes it away', async () => {
  await addInvite({ id: 'hala' });
  const user = await show();
  await user.click(await screen.findByTestId('invite-menu-hala'));
  await user.click(await screen.findByText('حذف'));
  // The menu item and the button that confirms have the same label, so the search is limited to
  // the dialog.
  const question = within(await screen.findByTestId('question-dialog'));
  await user.click(question.getByRole('button', { name: 'حذف' }));
  await waitFor(() => expect(server.remove).toHaveBeenCalledOnce());
  // The mocked deletion removes nothing from the database, so the row is still there after this
  // sync. That is the state in which it has to stay dimmed.
  await clinic.sync();
  expect(screen.getByTestId('invite-hala').parentElement?.className).toContain('opacity-50');
});
