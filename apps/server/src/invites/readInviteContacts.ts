import { foldEmail } from '@quorvelane/domain/foldEmail';
import { normalizePhoneToE164 } from '@quorvelane/phone/phoneNumbers';
import type { Account } from '../auth/accounts.ts';
import { foldPhone, isEmail } from '../auth/contacts.ts';
import { isBanned } from '../operators/isBanned.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { type Invite, isOpenInvite, isSentTo } from './invitesFor.ts';
import type { ContactKind } from './revokeExcessAccess.ts';

type Contacts = { email?: string; phone?: string };

const readEmail = (typed: string): string => {
  const email = foldEmail(typed);
  if (!isEmail(email)) throw new ApiError('BAD_REQUEST', { inviteReason: 'invalid_email' });
  return email;
};

/** The number as accounts store it. Without a country code it counts as one of the clinic's country. */
const readPhone = (typed: string, country: string | null | undefined): string => {
  try {
    return foldPhone(normalizePhoneToE164(typed, country));
  } catch {
    throw new ApiError('UNPROCESSABLE_CONTENT', { inviteReason: 'invalid_phone' });
  }
};

/** Refuses a contact of somebody who belongs to the clinic already. */
const refuseMember = ({ rows }: Services, organization_id: string, kind: ContactKind, account?: Account) => {
  if (!account?.[`${kind}_confirmed_at`]) return;
  const [membership] = rows.find('user_organization_associations', { user_id: account.id, organization_id });
  if (!membership) return;
  if (membership.disabled_at) throw new ApiError('CONFLICT', { inviteReason: `member_disabled_${kind}` });
  const inviteReason = isBanned(rows, account.id)
    ? (`member_unavailable_${kind}` as const)
    : (`member_${kind}` as const);
  throw new ApiError('CONFLICT', { inviteReason });
};

/**
 * The typed contacts in their stored form, and the expired invitations to the same person that the new one replaces.
 * Refuses contacts that can't be read, and people who are members or invited already.
 */
export const readInviteContacts = (
  services: Services,
  organizationId: string,
  typed: Contacts,
  inviteId?: string,
): { contacts: Pick<Partial<Invite>, 'invited_email' | 'invited_phone'>; replaced: Invite[] } => {
  const { accounts, rows } = services;
  const country = rows.read('organizations', organizationId)?.country;
  const email = typed.email?.trim() ? readEmail(typed.email) : undefined;
  const phone = typed.phone?.trim() ? readPhone(typed.phone, country) : undefined;
  if (email) refuseMember(services, organizationId, 'email', accounts.findAccount({ email }));
  if (phone) refuseMember(services, organizationId, 'phone', accounts.findAccount({ phone }));

  const toThem = rows
    .find('user_organization_invites', { organization_id: organizationId, status: 'pending' })
    .filter((invite) => invite.id !== inviteId && isSentTo(invite, { email, phone }));
  if (toThem.some(isOpenInvite)) throw new ApiError('CONFLICT', { inviteReason: 'duplicate_contact' });
  return {
    contacts: { ...(email && { invited_email: email }), ...(phone && { invited_phone: phone }) },
    replaced: toThem,
  };
};
