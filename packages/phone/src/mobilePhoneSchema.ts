import { dropDirectionMarks } from '@quorvelane/domain/arabic';
import { z } from 'zod';
import { isPhoneNumberOfType, normalizePhoneToE164 } from './phoneNumbers.ts';

/** A mobile number as it is stored. It is typed with its calling code, since people may live in another country. */
export const mobilePhoneSchema = z
  .string()
  // Numbers that are copied from our pages contain invisible direction marks.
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
