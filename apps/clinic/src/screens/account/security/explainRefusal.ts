import { isAuthError } from '@supabase/auth-js';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { explainAuthError } from '#/library/session/explainAuthError';

const SECOND_FACTOR_NEEDED =
  'يتطلب هذا الإجراء التحقق بالتحقق بخطوتين. يرجى تسجيل الدخول باستخدام التحقق بخطوتين أولاً.';

/** Shows an error at the field that caused it, or at the whole form if a second factor is missing. */
export const explainRefusal = (error: Error, field: string) =>
  error.message.includes('aal2') || (isAuthError(error) && error.code === 'insufficient_aal')
    ? { [FORM_ERROR]: SECOND_FACTOR_NEEDED }
    : { [field]: explainAuthError(error) };
