import { dropDirectionMarks } from '@quorvelane/domain/arabic';
import { z } from 'zod';
import { isPhoneNumberOfType, normalizePhoneToE164 } from './phoneNumbers.ts';

/** A mobile, typed with its country's code, as it is stored: whoever types it may be at home in another country. */
export const mobilePhoneSchema = z
  .string()
  // A number that was copied from a page of ours brings the marks that keep it in order.
  .overwrite((text) => dropDirectionMarks(text).trim())
  .min(1, 'هذا الحقل إجباريّ')
  .startsWith('+', 'أدخل رقم الهاتف مع رمز الدولة، مثل \u200e+963.')
  .transform((text, context) => {
    try {
      return normalizePhoneToE164(text);
    } catch {
      context.addIssue({ code: 'custom', message: 'رقم الهاتف غير صحيح' });
      return z.NEVER;
    }
  })
  .refine((phone) => isPhoneNumberOfType(phone, ['MOBILE']), 'نوع رقم الهاتف غير مدعوم. أدخل رقم هاتف جوّال.');
