import { toWesternDigits } from '@quorvelane/domain/arabic';
import { normalizePhoneToE164, phoneSupportsReminders } from '@quorvelane/phone/phoneNumbers';
import { WHATSAPP_WEB_HOST } from '../environment/buildSettings';
import type { WhatsAppMethod } from './whatsAppMethods';

/** The number as WhatsApp wants it: its digits with the calling code, without "+". */
export const toWhatsAppPhone = (phone: string): string => {
  try {
    return normalizePhoneToE164(phone).slice(1);
  } catch {
    return toWesternDigits(phone).replace(/\D/g, '');
  }
};

export type WhatsAppChat = { phone?: string | null; text?: string | null };

export const buildWhatsAppUrl = (method: WhatsAppMethod, { phone, text }: WhatsAppChat): string => {
  const query = new URLSearchParams();
  if (phone) query.append('phone', toWhatsAppPhone(phone));
  if (text) query.append('text', text);
  const page = method === 'app' ? 'whatsapp://send' : `https://${WHATSAPP_WEB_HOST}/send`;
  const parameters = query.toString();
  return parameters ? `${page}?${parameters}` : page;
};

/** WhatsApp reaches the same numbers as reminders do: mobiles. */
export const phoneNumberSupportsWhatsapp = phoneSupportsReminders;
