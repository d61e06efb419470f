import { isolateLtr } from '@quorvelane/domain/arabic';
import { formatPhoneForViewer } from '@quorvelane/phone/phoneNumbers';
import { keepGroupsInOrder } from '#/components/TextBox';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import type { InviteRow } from '../inviteRow';
import { type ContactKind, contactOf } from './inviteContacts';

/**
 * Formats an invitation's e-mail address, or its phone number in the clinic's digits, isolated from left to right; empty
 * if it has none.
 */
export const useContactText = () => {
  const country = useOrganizationCountry();
  const { numberFormatter } = useLocale();
  return (invite: Pick<InviteRow, 'invited_email' | 'invited_phone'>, kind: ContactKind) => {
    const contact = contactOf(invite, kind);
    if (!contact) return '';
    if (kind === 'email') return isolateLtr(contact);
    const phone = keepGroupsInOrder(formatPhoneForViewer(`+${contact}`, country));
    return isolateLtr(withLocalDigits(phone, numberFormatter));
  };
};
