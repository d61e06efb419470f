import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import type { Services } from '../services.ts';
import { inviteSettersOf } from './inviteSetters.ts';
import type { Invite } from './invitesFor.ts';
import { makeInviteCode } from './makeInviteCode.ts';
import { mayGrant } from './mayGrant.ts';

export type ContactKind = 'email' | 'phone';
export type ClearedBecause = 'setter_lacks_rights' | 'unknown_setter';

type Dropped = {
  /** The columns of the invitation that change. */
  changes: Partial<Invite>;
  contactsClearedBecause: Partial<Record<ContactKind, ClearedBecause>>;
  codeRotated: boolean;
};

/**
 * Takes back what would give the invitation's permissions to a person of somebody's choice who could not grant as much:
 * the address or number that they entered, and the code that they know.
 */
export const revokeExcessAccess = (
  services: Pick<Services, 'store' | 'rows'>,
  invite: Invite,
  formValues?: PermissionFormValues | null,
): Dropped => {
  const setters = inviteSettersOf(services.store);
  const isBeyond = (userId: string) => !mayGrant(services, userId, invite, formValues);
  const dropped: Dropped = { changes: {}, contactsClearedBecause: {}, codeRotated: false };

  for (const kind of ['email', 'phone'] as const) {
    const [setter] = setters.of(invite.id, kind);
    if (!invite[`invited_${kind}`] || (setter && !isBeyond(setter))) continue;
    dropped.changes[`invited_${kind}`] = null;
    dropped.contactsClearedBecause[kind] = setter ? 'setter_lacks_rights' : 'unknown_setter';
    setters.set(invite.id, kind, null);
  }

  const isCodeValid = Date.parse(invite.code_expires_at ?? '') > Date.now();
  if (isCodeValid && setters.of(invite.id, 'code').some(isBeyond)) {
    Object.assign(dropped.changes, makeInviteCode(services));
    dropped.codeRotated = true;
    setters.set(invite.id, 'code', null);
  }
  return dropped;
};
