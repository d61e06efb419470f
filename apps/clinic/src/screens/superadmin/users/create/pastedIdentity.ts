import { normalizePhoneToE164 } from '@quorvelane/phone/phoneNumbers';
import type { CreateUserFormValues } from '@quorvelane/superadmin-db/accountForms';

type PastedIdentity = { email?: string; phone?: string };
type Contacts = Pick<CreateUserFormValues, 'email' | 'phone' | 'hasEmail' | 'hasPhone'>;

const EMAIL = /[^\s<>()[\],;:"]+@[^\s<>()[\],;:"]+\.[A-Za-z]{2,}/;
const PHONE_LIKE = /\+?[0-9][0-9\s()./-]{4,}[0-9]/g;

const readPhone = (candidate: string): string | undefined => {
  try {
    return normalizePhoneToE164(candidate.trim());
  } catch {
    return undefined;
  }
};

/**
 * The first address and the first number of a text, such as a customer's message. Names can't be told from other words.
 */
export const extractPastedIdentity = (text: string): PastedIdentity => {
  const [email] = EMAIL.exec(text) ?? [];
  // Digits in the e-mail address are no phone number.
  const rest = email ? text.replace(email, () => ' ') : text;
  for (const [candidate] of rest.matchAll(PHONE_LIKE)) {
    const phone = readPhone(candidate);
    if (phone) return { email: email?.toLowerCase(), phone };
  }
  return { email: email?.toLowerCase() };
};

/** The form's contacts after a text was pasted. Those that the text lacks stay as they were. */
export const applyPastedIdentity = (text: string, current: Contacts): Contacts & { applied: boolean } => {
  const { email, phone } = extractPastedIdentity(text);
  return {
    email: email ?? current.email,
    phone: phone ?? current.phone,
    hasEmail: current.hasEmail || email !== undefined,
    hasPhone: current.hasPhone || phone !== undefined,
    applied: email !== undefined || phone !== undefined,
  };
};
