import type { UserIdentity } from '@supabase/auth-js';
import { useAlert } from '#/components/alert/useConfirm';
import { confirmAsync } from '#/library/confirmAsync';
import { explainAuthError } from '#/library/session/explainAuthError';
import { supabase$ } from '#/library/session/supabase';
import { useTracking } from '#/library/tracking/useTracking';

/** Removes one of the account's ways to sign in, after a confirmation. */
export const useUnlinkIdentity = (reload: () => void) => {
  const alert = useAlert();
  const { trackEvent } = useTracking();
  /** `consequence` is a further sentence of the question. */
  return async (identity: UserIdentity, name: string, consequence = '') => {
    const isAgreed = await confirmAsync({
      title: `إلغاء ربط ${name}`,
      message: `هل أنت متأكد من رغبتك في إلغاء ربط ${name}؟ لن تتمكن من استخدامه لتسجيل الدخول بعد ذلك.${consequence && ` ${consequence}`}`,
      confirmLabel: 'نعم، إلغاء الربط',
      isDestructive: true,
      deletesNothing: true,
    });
    if (!isAgreed) return;
    const { error } = await supabase$.peek().auth.unlinkIdentity(identity);
    // Also after a failure: it may be gone already.
    reload();
    if (error) {
      alert('خطأ', explainAuthError(error), [{ text: 'حسنًا' }]);
      return;
    }
    trackEvent('security:identity_unlinked', { provider: identity.provider });
  };
};
