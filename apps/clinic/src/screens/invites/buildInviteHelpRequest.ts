import { formatPhoneForViewer, normalizeAuthPhoneToE164 } from '@quorvelane/phone/phoneNumbers';
import { isolateLtr } from '../../utils/isolateLtr';

/** What somebody without an invitation can send to the clinic; null where there is nothing to invite. */
export const buildInviteHelpRequest = ({ email, phone }: { email?: string; phone?: string }) => {
  const contacts = [email, phone && isolateLtr(formatPhoneForViewer(normalizeAuthPhoneToE164(phone)))].filter(Boolean);
  return contacts.length > 0
    ? `لم نجد دعوة على بريدي أو رقم هاتفي. أرجو إرسال دعوة جديدة إلى ${contacts.join(' أو ')}، أو إعطائي رمز دعوة.`
    : null;
};
