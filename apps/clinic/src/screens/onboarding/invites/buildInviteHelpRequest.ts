import { isolateLtr } from '@quorvelane/domain/arabic';
import { formatPhoneForViewer, normalizeAuthPhoneToE164 } from '@quorvelane/phone/phoneNumbers';

type Account = { email?: string; phone?: string };

/** Where invitations to this account go. */
export const inviteContactsOf = ({ email, phone }: Account) =>
  [email, phone && isolateLtr(formatPhoneForViewer(normalizeAuthPhoneToE164(phone)))].filter(Boolean).join(' أو ');

/** What somebody without an invitation can send to the clinic; null where there is nothing to invite. */
export const buildInviteHelpRequest = (account: Account) => {
  const contacts = inviteContactsOf(account);
  return contacts
    ? `لم نجد دعوة على بريدي أو رقم هاتفي. أرجو إرسال دعوة جديدة إلى ${contacts}، أو إعطائي رمز دعوة.`
    : null;
};
