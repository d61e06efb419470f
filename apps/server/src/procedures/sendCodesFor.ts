import { AuthError, TooManyTries } from '../auth/AuthError.ts';
import type { Contact } from '../auth/contacts.ts';
import { sendCodes } from '../auth/sendCodes.ts';
import type { Services } from '../services.ts';
import { ApiError } from './ApiError.ts';

/** Begins the sentence for whoever wanted one sent there. */
export const NO_CODES_TO_NUMBERS = 'إرسال الرموز إلى أرقام الهاتف غير متاح حاليًا';

const NOT_SENT = 'تعذّر إرسال الرمز. يرجى المحاولة مرة أخرى.';

type Request = {
  contact: Contact;
  /** What is said after too many codes. */
  tooMany: string;
  /** What is said where no message reaches numbers. */
  noPhones: string;
};

/** `sendCodes` for a call of /trpc, with refusals that its user can read. */
export const sendCodesFor = async (
  services: Services,
  { contact, tooMany, noPhones }: Request,
  issue: Parameters<typeof sendCodes>[2],
): Promise<void> => {
  try {
    await sendCodes(services, contact, issue);
  } catch (error) {
    if (error instanceof TooManyTries) {
      throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds: error.retryAfterSeconds }, tooMany);
    }
    if (!(error instanceof AuthError)) throw error;
    throw new ApiError('SERVICE_UNAVAILABLE', {}, error.code === 'phone_provider_disabled' ? noPhones : NOT_SENT);
  }
};
