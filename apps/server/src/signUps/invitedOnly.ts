import { AuthError } from '../auth/AuthError.ts';
import { isOpenInvite, isSentTo } from '../invites/invitesFor.ts';
import type { PublicSettings } from '../publicSettings.ts';
import type { Rows } from '../store/rows.ts';

export class NotInvited extends AuthError {
  constructor() {
    super(422, 'signup_disabled', 'Signups not allowed for this instance');
  }
}

type Contacts = { email?: string | null; phone?: string | null };

type Needs = { rows: Rows; publicly?: PublicSettings };

/** A clinic's own server has no room for strangers, once there is a clinic. */
export const isForInvited = ({ rows, publicly }: Needs): boolean =>
  publicly?.signUp === 'invited' && rows.find('organizations', {}).length > 0;

const openInvites = (rows: Rows) => rows.find('user_organization_invites', { status: 'pending' }).filter(isOpenInvite);

/** Whether an invitation names the address or the number. */
export const isInvited = (rows: Rows, contacts: Contacts): boolean =>
  openInvites(rows).some((invite) => isSentTo(invite, contacts));

/** Codes that can be entered now. */
export const openCodes = (rows: Rows): string[] =>
  openInvites(rows).flatMap(({ code, code_expires_at }) =>
    code && Date.parse(code_expires_at ?? '') > Date.now() ? code : [],
  );

/**
 * Lets only those open an account who were invited, where there is no room for others. They are told so when they have
 * entered their code, not before: nobody learns whose address is invited, or known.
 *
 * Invitations by a code name nobody. So each of them lets one person in, as long as its code can be entered.
 */
export const makeInvitedOnly = ({ rows, publicly }: Needs) => {
  const usedCodes = new Set<string>();

  /** Throws for whoever is not invited. To be called in the transaction that adds the account, as its last part. */
  return (contacts: Contacts): void => {
    if (!isForInvited({ rows, publicly }) || isInvited(rows, contacts)) return;
    const free = openCodes(rows).find((code) => !usedCodes.has(code));
    if (!free) throw new NotInvited();
    usedCodes.add(free);
  };
};
