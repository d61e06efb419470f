/*
 * Removes an invitation together with the notes of who set its parts, in one transaction, so that
 * neither stays without the other.
 */
import { randomUUID } from 'node:crypto';
import { ApiError } from '../procedures/ApiError.ts';
import type { MemberRights } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { findInvite } from './findOpenInvite.ts';
import { inviteSettersOf } from './inviteSetters.ts';

/** Deletes an invitation. It may be gone already: a colleague was faster, or the first answer was lost. */
export const deleteInvite = (services: Services, { organizationId, userId }: MemberRights, inviteId: string): void => {
  // An invitation of another clinic is not found either, so its id ends here as quietly as a
  // deleted one.
  const invite = findInvite(services, organizationId, inviteId);
  if (!invite) return;
  // Rejected and expired ones may go, but a membership names the accepted one in
  // `joined_using_invite_id`.
  if (invite.status === 'accepted') throw new ApiError('CONFLICT', { inviteReason: 'answered' });
  services.store.transaction(() => {
    applyChange(
      services,
      { userId, batchId: randomUUID() },
      { table: 'user_organization_invites', id: inviteId, row: null },
    );
    inviteSettersOf(services.store).forget(inviteId);
  });
};
