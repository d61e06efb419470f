import { isolateLtr } from '@quorvelane/domain/arabic';
import { formatPhoneForViewer } from '@quorvelane/phone/phoneNumbers';
import { keepGroupsInOrder } from '#/components/TextBox';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import type { InviteRow } from '../inviteRow';
import { type ContactKind, contactOf } from './inviteContacts';

/** Formats an invitation's e-mail address or phone number, isolated from left to right; empty if it has none. */
export const useContactText = () => {
  const country = useOrganizationCountry();
  return (invite: Pick<InviteRow, 'invited_email' | 'invited_phone'>, kind: ContactKind) => {
    const contact = contactOf(invite, kind);
    if (!contact) return '';
    return isolateLtr(kind === 'email' ? contact : keepGroupsInOrder(formatPhoneForViewer(`+${contact}`, country)));
  };
};
