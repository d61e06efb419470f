/*
 * Covers what the share page shows while its invitation is not in the local data: that it is
 * awaited, that a connection is needed, or that it is gone. The route always names the invitation
 * 'invite', the local rows come from the test clinic, and the server's answer comes from
 * `server.readCode`. Each test sets up one combination of these before it renders the page.
 */
import { onlineManager } from '@tanstack/react-query';
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { ShareInvitePage } from './ShareInvitePage';

const server = vi.hoisted(() => ({ readCode: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({ trpc: {} }));
vi.mock('#/library/signedIn/useTRPC', () => ({
  useTRPC: () => ({
    invite: {
      readCode: {
        // The caller's options are spread last, so what the page passes takes precedence over the
        // mocked key and function.
        queryOptions: (input: object, options: object) => ({
          queryKey: ['invite.readCode', input],
          queryFn: server.readCode,
          ...options,
        }),
      },
    },
  }),
}));
vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => null }));
const route = vi.hoisted(() => ({
  dispatch: vi.fn(),
  getState: () => ({ routes: [{ name: 'index' }, { name: '[inviteId]' }] }),
}));
// Only the two hooks are replaced; the rest of the router's exports stay real.
vi.mock('expo-router', async (original) => ({
  ...(await original<object>()),
  useLocalSearchParams: () => ({ inviteId: 'invite' }),
  useNavigation: () => route,
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // By default the server knows the invitation but has no code for it, which must not be taken for
  // a missing invitation.
  server.readCode.mockReset().mockResolvedValue({ code: null, codeExpiresAt: null });
  route.dispatch.mockReset();
  clinic = await openTestClinic();
});
afterEach(async () => {
  // The online state is global to the query library, so the offline test would otherwise leave
  // later tests offline.
  onlineManager.setOnline(true);
  await clinic.close();
});

it('says that a new invitation is on its way, and shares it as soon as it is there', async () => {
  await clinic.show(<ShareInvitePage />);
  await screen.findByText('لحظة من فضلك...');
  await clinic.insert('user_organization_invites', {
    id: 'invite',
    organization_id: 'clinic',
    status: 'pending',
    invited_email: 'hala@clinic.test',
  });
  await clinic.sync();
  await screen.findByTestId('invitee-presence-later');
  expect(screen.queryByTestId('invite-awaited')).toBeNull();
});

it('says what it waits for without a connection, and can be closed', async () => {
  onlineManager.setOnline(false);
  const user = await clinic.show(<ShareInvitePage />);
  await screen.findByText('يلزم الاتصال بالإنترنت لإحضارها.');
  await user.click(screen.getByText('إغلاق'));
  await waitFor(() => expect(route.dispatch).toHaveBeenCalledOnce());
});

it('says that an invitation is gone only when the server knows of none', async () => {
  // Rejects every call, not just the first, so a repeated request gets the same answer.
  server.readCode.mockRejectedValue({ data: { code: 'NOT_FOUND' } });
  await clinic.show(<ShareInvitePage />);
  await screen.findByTestId('invite-gone');
});
