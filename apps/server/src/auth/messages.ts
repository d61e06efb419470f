import { isolateLtr } from '@quorvelane/domain/arabic';
import { CODE_LIFETIME_MS } from '@quorvelane/domain/codeTimes';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { nameInMessage } from '@quorvelane/domain/nameInMessage';
import type { Message } from '../outbox/outbox.ts';
import type { Contact } from './contacts.ts';

const VALIDITY = `صالح لمدة ${CODE_LIFETIME_MS / MINUTE_MS} دقيقة ولمرة واحدة. لا يُعطى لأحد.`;
const IGNORE = 'إن لم يكن الطلب منك فلا حاجة إلى فعل شيء.';

const to = (contact: Contact, subject: string, lines: string[], code?: string): Message =>
  'email' in contact
    ? { channel: 'email', to: contact.email, subject, text: lines.join('\n'), code }
    : { channel: 'sms', to: contact.phone, text: lines.join('\n'), code };

/** WhatsApp words codes itself: its approved text for them has this name. */
const byWhatsApp = (code: string) =>
  ({ channel: 'whatsapp', template: { name: 'quorvelane_code', language: 'ar', values: { code } } }) as const;

/** Goes to numbers by WhatsApp, as the application says. The sign-in client always asks for "sms". */
export const signInMessage = (contact: Contact, code: string, link?: string): Message => ({
  ...to(
    contact,
    'رمز الدخول إلى كورفيلان',
    [
      `رمز الدخول إلى كورفيلان: ${code}`,
      VALIDITY,
      ...(link ? [`أو يمكن تسجيل الدخول مباشرة بهذا الرابط:\n${link}`] : []),
      IGNORE,
    ],
    code,
  ),
  ...('phone' in contact && byWhatsApp(code)),
});

/** To a contact that an account was given, but that nobody has confirmed yet. */
export const contactGivenMessage = (contact: Contact, address: string): Message => ({
  ...to(contact, 'تأكيد البريد الإلكتروني', [
    `أُضيف ${'email' in contact ? 'هذا البريد الإلكتروني' : 'هذا الرقم'} إلى حساب في كورفيلان.`,
    `يتأكّد عند أول تسجيل دخول برمز يُرسَل إلى هنا:\n${address}`,
    IGNORE,
  ]),
  ...('phone' in contact && { channel: 'whatsapp' }),
});

/** To the contact that stays: what ended may have been the same person's. */
export const waysInEndedMessage = (contact: Contact, ended: Contact | undefined, hasEndedOthers: boolean): Message =>
  to(contact, 'تغيّرت طرق الدخول إلى حسابك', [
    `في حسابك في كورفيلان الآن بيانات عيادة، ولذلك أُزيل منه ما قد يدخل به غيرك: ${[
      ended && ('email' in ended ? ended.email : isolateLtr(`+${ended.phone}`)),
      hasEndedOthers && 'كلمة المرور ومفاتيح المرور والحسابات المرتبطة',
    ]
      .filter(Boolean)
      .join('، ')}.`,
    'ما كان من ذلك لك يمكن إضافته من جديد في «الملف الشخصي».',
  ]);

/**
 * To the contact that ended: whoever it belongs to would else open a second account with it, and look for their clinic.
 */
export const contactEndedMessage = (ended: Contact, kept: Contact): Message =>
  to(ended, 'تغيّرت طرق الدخول إلى حسابك', [
    `${'email' in ended ? 'لم يعد هذا البريد الإلكتروني يفتح حسابك' : 'لم يعد هذا الرقم يفتح حسابك'} في كورفيلان.`,
    `يبقى الدخول ${'email' in kept ? 'ببريدك الإلكتروني' : 'برقم هاتفك'} كما كان، ومن بعده تمكن الإضافة من جديد في «الملف الشخصي».`,
  ]);

const CHANGES = {
  email: 'تغيّر البريد الإلكتروني لحسابك في كورفيلان.',
  phone: 'تغيّر رقم هاتف حسابك في كورفيلان.',
  password: 'تغيّرت كلمة مرور حسابك في كورفيلان.',
  second_factor: 'تغيّر التحقق بخطوتين في حسابك في كورفيلان.',
  second_factors_removed:
    'أُزيل التحقق بخطوتين من حسابك في كورفيلان، وأصبح تسجيل الدخول من جديد لازمًا على كل جهاز. يمكن تفعيله مرة أخرى في «الملف الشخصي».',
  passkey: 'تغيّرت مفاتيح المرور التي تفتح حسابك في كورفيلان.',
  identity: 'تغيّرت الحسابات المرتبطة بحسابك في كورفيلان.',
} as const;

export type WayInChange = keyof typeof CHANGES;

/** To the contacts from before the change: they may be all that the owner is left with. */
export const wayInChangedMessage = (contact: Contact, change: WayInChange): Message =>
  to(contact, 'تغيّرت طرق الدخول إلى حسابك', [CHANGES[change], 'إن لم يكن ذلك منك فيجب التواصل مع الدعم الفنّي فورًا.']);

export const recoveryMessage = (email: string, code: string, page: string): Message =>
  to(
    { email },
    'إعادة تعيين كلمة المرور',
    [`رمز إعادة تعيين كلمة المرور: ${code}`, VALIDITY, `يُدخل في هذه الصفحة:\n${page}`, IGNORE],
    code,
  );

export const noAccountMessage = (email: string): Message =>
  to({ email }, 'إعادة تعيين كلمة المرور', [
    'طُلبت إعادة تعيين كلمة المرور لهذا العنوان، لكن لا يوجد حساب مسجّل به. ربما سجّلت بعنوان آخر أو برقم هاتفك.',
    IGNORE,
  ]);

/** To the address that the account has, and to the one that it is to get. */
export const emailChangeMessage = (email: string, newEmail: string, code: string): Message =>
  to(
    { email },
    'تأكيد تغيير البريد الإلكتروني',
    [`رمز تأكيد تغيير البريد الإلكتروني لحسابك إلى ${newEmail}: ${code}`, VALIDITY, IGNORE],
    code,
  );

export const phoneChangeMessage = (phone: string, code: string): Message =>
  to({ phone }, '', [`رمز إضافة هذا الرقم إلى حسابك في كورفيلان: ${code}`, VALIDITY], code);

/** Sent to the contact itself, so that nobody else learns that it has an account. */
export const contactTakenMessage = (contact: Contact): Message =>
  to(contact, 'هذا البريد الإلكتروني مستخدم في حساب آخر', [
    `طُلبت إضافة ${'email' in contact ? 'هذا البريد الإلكتروني' : 'هذا الرقم'} إلى حساب في كورفيلان، لكنه مستخدم في حساب آخر. لاستخدامه هنا تجب إزالته من ذلك الحساب أولًا.`,
    IGNORE,
  ]);

export const secondFactorMessage = (phone: string, code: string, channel: 'sms' | 'whatsapp'): Message => ({
  ...to({ phone }, '', [`رمز التحقق بخطوتين: ${code}`, VALIDITY], code),
  ...(channel === 'whatsapp' && byWhatsApp(code)),
});

export const accountDeletionMessage = (contact: Contact, code: string): Message =>
  to(
    contact,
    'تأكيد حذف حسابك',
    [`رمز تأكيد حذف حسابك في كورفيلان: ${code}`, VALIDITY, 'إن لم يكن الطلب منك فيجب تغيير كلمة المرور.'],
    code,
  );

/** Says what the code does: a stranger may ask the reader for it. */
export const clinicPhoneMessage = (phone: string, clinicName: string, code: string): Message =>
  to(
    { phone },
    '',
    [
      `رمز توثيق هذا الرقم لدى «${nameInMessage(clinicName)}»: ${code}`,
      'بعد التوثيق تذكره العيادة لمرضاها ليتّصلوا به.',
      VALIDITY,
      IGNORE,
    ],
    code,
  );
