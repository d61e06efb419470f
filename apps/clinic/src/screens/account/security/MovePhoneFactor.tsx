import { useState } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { Text } from '#/components/Text';
import { explainAuthError } from '#/library/session/explainAuthError';
import { supabase$ } from '#/library/session/supabase';
import { type SecondFactor, usePhoneEnding } from '#/library/session/usePhoneEnding';
import { addPhoneFactor } from './addPhoneFactor';
import type { DialogProps } from './dialogParts';
import { PhoneFactorCode, type SentCode } from './PhoneFactorCode';

const endingOf = (phone: string) => phone.slice(-4);

/**
 * The second factor that still sends its codes to another phone, though the account's number has changed. Whoever has
 * given the former number away could no longer sign in.
 */
export const findLeftBehind = (
  factors: readonly SecondFactor[],
  { former, phone }: { former: string; phone: string },
): SecondFactor | undefined => {
  const phones = factors.filter(({ status, phone_ending }) => status === 'verified' && phone_ending);
  const findAt = (number: string) => phones.find(({ phone_ending }) => phone_ending === endingOf(number));
  // Many keep the last digits when they change the network. The codes then go to the former number, not to the new one.
  const keepsEnding = endingOf(phone) === endingOf(former);
  if (findAt(phone) && !keepsEnding) return undefined;
  return findAt(former) ?? phones[0];
};

type Props = DialogProps & { factor: SecondFactor; phone: string };

/** Offers to send the codes of a second factor to the account's new number. The former one goes only after that. */
export function MovePhoneFactor({ factor, phone, ...dialog }: Props) {
  const [sent, setSent] = useState<SentCode | null>(null);
  const alert = useAlert();
  const nameEnding = usePhoneEnding();

  const removeFormer = async () => {
    const { error } = await supabase$.peek().auth.mfa.unenroll({ factorId: factor.id });
    if (!error || error.code === 'mfa_factor_not_found') return;
    alert(
      'لم يُزل الرقم السابق',
      `تصل رموز التحقق بخطوتين الآن إلى الرقم الجديد، لكن السابق بقي في القائمة وتمكن إزالته منها. ${explainAuthError(error)}`,
      [{ text: 'حسنًا' }],
    );
  };

  if (sent) return <PhoneFactorCode sent={sent} onVerified={removeFormer} {...dialog} />;
  return (
    <FormStep
      intro="تمت إضافة رقم الهاتف، ويمكن الآن تسجيل الدخول به."
      submitLabel="إرسالها إلى الرقم الجديد"
      submitTestID="move-phone-factor"
      back={{ label: 'إبقاؤها كما هي', onPress: dialog.onClose }}
      onSubmit={async () => {
        const added = await addPhoneFactor(phone);
        if (!('sent' in added)) return { [FORM_ERROR]: explainAuthError(added.error) };
        setSent(added.sent);
        return undefined;
      }}
    >
      <Text testID="factor-left-behind">
        {`لكن رموز التحقق بخطوتين لا تُرسل إليه، بل ما زالت تُرسل إلى ${nameEnding(factor.phone_ending)}. إن لم يعد ذلك الرقم متاحًا فلن يكتمل تسجيل الدخول بها. هل تُرسل من الآن إلى الرقم الجديد؟`}
      </Text>
    </FormStep>
  );
}
