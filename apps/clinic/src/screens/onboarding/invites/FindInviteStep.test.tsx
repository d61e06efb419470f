/*
 * Renders the step with a mocked server and an empty invitation list, so the only row comes from
 * the typed code.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { FindInviteStep } from './FindInviteStep';

/**
 * Hoisted because vi.mock factories are moved above the imports and could not reach an ordinary
 * constant.
 */
const server = vi.hoisted(() => ({ redeemCode: vi.fn() }));
vi.mock('./useJoinOrganization', () => ({ useJoinOrganization: () => server }));
vi.mock('#/library/signedIn/useTRPC', () => ({
  useTRPC: () => ({ invite: { listForMe: { queryOptions: () => ({ queryKey: ['invites'], queryFn: () => [] }) } } }),
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

it('sends a code once, also when Enter is pressed again before the answer', async () => {
  // A promise that never settles keeps the first answer under way while Enter is pressed again.
  server.redeemCode.mockReturnValue(new Promise(() => {}));
  const user = await clinic.show(<FindInviteStep gender={null} onJoined={vi.fn()} />);
  await user.type(screen.getByTestId('invite-code-input'), '11112222{Enter}');
  await screen.findByTestId('invite-row-11112222');
  await user.keyboard('{Enter}');
  expect(server.redeemCode.mock.calls).toEqual([['11112222']]);
});
