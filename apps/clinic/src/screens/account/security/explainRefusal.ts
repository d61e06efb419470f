import { isAuthError } from '@supabase/auth-js';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { explainAuthError } from '#/library/session/explainAuthError';

const SECOND_FACTOR_NEEDED =
  'يتطلب هذا الإجراء التحقق بالتحقق بخطوتين. يرجى تسجيل الدخول باستخدام التحقق بخطوتين أولاً.';

/** A refusal belongs to the field that caused it, but for the second factor, which no field can give. */
export const explainRefusal = (error: Error, field: string) =>
  error.message.includes('aal2') || (isAuthError(error) && error.code === 'insufficient_aal')
    ? { [FORM_ERROR]: SECOND_FACTOR_NEEDED }
    : { [field]: explainAuthError(error) };
