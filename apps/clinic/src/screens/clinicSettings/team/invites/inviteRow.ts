import type { StoredRow } from '@quorvelane/domain/tables';
import { serverNow } from '#/library/api/serverClock';

/**
 * An invitation on the device. Its `code` stays on the server, which sends it only to members who may grant what the
 * invitation grants; `code_expires_at` shows that there is one.
 */
export type InviteRow = StoredRow<'user_organization_invites'>;

const instantOf = (text: string | null) => Date.parse(text ?? '') || 0;

export const isExpiredInvite = ({ status, expires_at }: Pick<InviteRow, 'status' | 'expires_at'>, now = serverNow()) =>
  status === 'pending' && Boolean(expires_at) && instantOf(expires_at) < now;

export const isDeletableInvite = ({ status }: Pick<InviteRow, 'status'>) =>
  status === 'pending' || status === 'rejected';

type Dated = Pick<InviteRow, 'status' | 'expires_at' | 'created_at' | 'status_updated_at'>;

const newestFirst = <Invite>(invites: readonly Invite[], textOf: (invite: Invite) => string | null) =>
  [...invites].sort((one, other) => instantOf(textOf(other)) - instantOf(textOf(one)));

/** Sorts open invitations first, then expired ones, then answered and closed ones. */
export const orderInvites = <Invite extends Dated>(
  pending: readonly Invite[],
  closed: readonly Invite[],
  now = serverNow(),
): Invite[] => {
  const isExpired = (invite: Invite) => isExpiredInvite(invite, now);
  const byCreation = ({ created_at }: Invite) => created_at;
  return [
    ...newestFirst(
      pending.filter((invite) => !isExpired(invite)),
      byCreation,
    ),
    ...newestFirst(pending.filter(isExpired), byCreation),
    ...newestFirst(closed, ({ status_updated_at, created_at }) => status_updated_at || created_at),
  ];
};
