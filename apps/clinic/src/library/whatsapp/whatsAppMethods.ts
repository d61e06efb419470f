import { toWesternDigits } from '@quorvelane/domain/arabic';
import { normalizePhoneToE164, phoneSupportsReminders } from '@quorvelane/phone/phoneNumbers';
import { WHATSAPP_WEB_HOST } from '../environment/buildSettings';

/** "app" opens a chat in the installed application, "web" in the browser. */
export type WhatsAppMethod = 'app' | 'web';

export const WHATSAPP_METHOD_ORDER: readonly WhatsAppMethod[] = ['app', 'web'];
export const WHATSAPP_METHOD_LABELS: Readonly<Record<WhatsAppMethod, { title: string; description: string }>> = {
  app: { title: 'تطبيق واتساب', description: 'فتح الروابط في تطبيق واتساب المثبَّت على الجهاز.' },
  web: { title: 'واتساب ويب', description: 'فتح الروابط في واتساب ويب داخل المتصفّح.' },
};

type Device = { isMobileOs: boolean; isDesktopWithApp: boolean };

export const computeAvailableWhatsAppMethods = ({ isMobileOs, isDesktopWithApp }: Device): WhatsAppMethod[] => {
  if (isMobileOs) return ['app'];
  return isDesktopWithApp ? ['app', 'web'] : ['web'];
};

type Choice = { available: readonly WhatsAppMethod[]; stored: WhatsAppMethod | null; preferWeb: boolean };

export const resolveWhatsAppMethod = ({ available, stored, preferWeb }: Choice): WhatsAppMethod => {
  if (stored && available.includes(stored)) return stored;
  if (preferWeb && available.includes('web')) return 'web';
  return available.includes('app') ? 'app' : (available[0] ?? 'web');
};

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
