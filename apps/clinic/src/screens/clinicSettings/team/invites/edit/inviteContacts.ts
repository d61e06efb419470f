import { isAwaitingCodeMarked } from '@quorvelane/domain/teamPolicies';
import type { InviteRow } from '../inviteRow';

export type ContactKind = 'email' | 'phone';
type Contacts = Pick<InviteRow, 'invited_email' | 'invited_phone'>;

export const contactOf = (invite: Contacts, kind: ContactKind) =>
  kind === 'email' ? invite.invited_email : invite.invited_phone;

/** Which contacts can be added: those that the invitation lacks or has just lost. Invitations by code have none. */
export const addableContacts = (
  invite: Contacts & Pick<InviteRow, 'code_expires_at' | 'metadata'>,
  cleared: readonly ContactKind[] = [],
) => {
  const isByCode = Boolean(invite.code_expires_at) || isAwaitingCodeMarked(invite.metadata);
  const isAddable = (kind: ContactKind) => !isByCode && (!contactOf(invite, kind) || cleared.includes(kind));
  const [email, phone] = [isAddable('email'), isAddable('phone')];
  return { email, phone, hasNone: email && phone };
};

/** A contact that the server has removed, while the synced row still has it. */
export type ClearedContact = { kind: ContactKind; value: string };

export const pendingClearedContacts = (cleared: readonly ClearedContact[], invite: Contacts) => {
  const pending = cleared.filter(({ kind, value }) => contactOf(invite, kind) === value);
  return pending.length === cleared.length ? cleared : pending;
};
