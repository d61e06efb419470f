/*
 * Works out which second-factor step an existing session still needs, and hands it to the parent
 * through onReady. The lookup runs on mounting and again whenever tries changes. While it runs,
 * and after it succeeds, the waiting state stays on screen, so the parent is expected to replace
 * this component once onReady is called.
 */
import type { Session } from '@supabase/auth-js';
import ShieldAlert from 'lucide-react-native/icons/shield-alert';
import { useEffect, useEffectEvent, useState } from 'react';
import { NonIdealState, stateIcon, waitingIcon } from '#/components/NonIdealState';
import { supabase$ } from '#/library/session/supabase';
import { leaveTo } from '#/library/signOut/leaveTo';
import { endHalfSignIn, type SignInStep, secondFactorStep, verifiedFactors } from './signInSteps';

/**
 * The half-finished sign-in is ended before leaving; if that throws, the user stays on this page.
 */
const signOut = async () => {
  await endHalfSignIn();
  leaveTo('/auth/sign-in');
};

type Props = { session: Session; onReady: (step: SignInStep) => void };

/** Resumes a sign-in that stopped before its second factor. */
export function MfaRedirectHandler({ session, onReady }: Props) {
  const [state, setState] = useState<'waiting' | 'no_factors' | 'error'>('waiting');
  const [tries, setTries] = useState(0);

  const findStep = useEffectEvent(async () => {
    const { data, error } = await supabase$.peek().auth.mfa.listFactors();
    // An error that listFactors returns is handled here; whatever is thrown, by it or by
    // secondFactorStep, reaches the catch in the effect. Both lead to the same retry page.
    if (error) return setState('error');
    const factors = verifiedFactors(data.all);
    if (factors.length === 0) return setState('no_factors');
    onReady(await secondFactorStep(factors, session.user.email ?? ''));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each try runs once
  useEffect(() => {
    findStep().catch(() => setState('error'));
  }, [tries]);

  const again = { label: 'تسجيل الدخول من جديد', testID: 'mfa-redirect-sign-out', onPress: signOut };
  if (state === 'waiting') return <NonIdealState icon={waitingIcon} subtitle="جارٍ تحضير التحقق بخطوتين…" />;
  if (state === 'no_factors') {
    return (
      <NonIdealState
        icon={stateIcon(ShieldAlert)}
        title="تعذّر العثور على طريقة تحقّق"
        subtitle="حسابك يتطلّب التحقق بخطوتين، لكن لم نجد طريقة تحقّق مفعّلة. سجّل الدخول من جديد."
        action={again}
      />
    );
  }
  return (
    <NonIdealState
      icon={stateIcon(ShieldAlert)}
      title="تعذّر تحضير التحقق بخطوتين"
      subtitle="تحقّق من اتصالك بالإنترنت وأعد المحاولة."
      action={{
        label: 'إعادة المحاولة',
        testID: 'mfa-redirect-retry',
        onPress: () => {
          // Back to waiting first, so the error page gives way while the raised count makes the
          // effect run again.
          setState('waiting');
          setTries(tries + 1);
        },
      }}
      secondaryAction={{ ...again, variant: 'outline' }}
    />
  );
}
