import { isolateLtr } from '@quorvelane/domain/arabic';
import { formatPhoneForViewer, normalizeAuthPhoneToE164 } from '@quorvelane/phone/phoneNumbers';

type Account = { email?: string; phone?: string };

/** The e-mail address and phone number at which this account can be invited. */
export const inviteContactsOf = ({ email, phone }: Account) =>
  [email, phone && isolateLtr(formatPhoneForViewer(normalizeAuthPhoneToE164(phone)))].filter(Boolean).join(' أو ');

/** A message that asks a clinic for an invitation; null for an account with neither e-mail address nor phone number. */
export const buildInviteHelpRequest = (account: Account) => {
  const contacts = inviteContactsOf(account);
  return contacts
    ? `لم نجد دعوة على بريدي أو رقم هاتفي. أرجو إرسال دعوة جديدة إلى ${contacts}، أو إعطائي رمز دعوة.`
    : null;
};
