import { randomUUID } from 'node:crypto';
import { closeLapsedInvites } from '../invites/closeLapsedInvites.ts';
import type { Services } from '../services.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';

/** Somebody who changes a member: a colleague, or an operator of the service. */
export type TeamActor = { userId: string; isOperator?: boolean };

export type MemberPlace = { organizationId: string; userId: string };

export type MemberChange = RowChange<'user_organization_associations'> | RowChange<'permission_overrides'>;

/** The one way to change what a member is and may do in a clinic, with all that follows from it. */
export const changeMember = (
  services: Services,
  { userId, isOperator }: TeamActor,
  member: MemberPlace,
  changes: readonly MemberChange[],
): void => {
  if (changes.length === 0) return;
  const actor = { userId, isOperator, batchId: randomUUID() };
  services.store.transaction(() => {
    applyChanges(services, actor, changes as RowChange[]);
    closeLapsedInvites(services, actor, member);
  });
};
