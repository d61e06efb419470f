/*
 * Lists the user's second factors as buttons and, once one is pressed, asks verifyStep for the
 * step that verifies it. The whole list and the contact travel along, so that the next page can
 * offer the way back to this choice.
 */
import { Pressable, View } from 'react-native';
import { AuthPage } from '#/components/entry/AuthPage';
import { Text } from '#/components/Text';
import { usePhoneEnding } from '#/library/session/usePhoneEnding';
import type { MfaFactor } from '../stepUp/factors';
import { MfaHelpText } from './MfaHelpText';
import { type SignInStep, verifyStep } from './signInSteps';

/**
 * A phone has no substitute name, because its title and number ending describe it.
 */
const kinds: Readonly<Record<string, { title: string; unnamed?: string }>> = {
  totp: { title: 'تطبيق المصادقة', unnamed: 'Authenticator App' },
  phone: { title: 'رسالة واتساب' },
  webauthn: { title: 'مفتاح مرور', unnamed: 'Passkey' },
};

/**
 * The second line joins the name and the ending, leaving out what is missing. An unnamed totp
 * factor without an ending gives 'Authenticator App'; an unnamed phone without one gives '', and
 * the caller then omits the line. A type that kinds lacks shows its raw factor_type as title.
 */
const describe = ({ factor_type, friendly_name }: MfaFactor, ending: string | undefined) => {
  const kind = kinds[factor_type];
  const name = [friendly_name || kind?.unnamed, ending].filter(Boolean).join(' · ');
  return { title: kind?.title ?? factor_type, name };
};

type Props = {
  step: Extract<SignInStep, { name: 'mfaSelect' }>;
  setStep: (step: SignInStep) => void;
  onBack: () => void;
};

/** Lets the user choose one of their second factors. */
export const MfaSelectStep = ({ step: { factors, contact }, setStep, onBack }: Props) => {
  const nameEnding = usePhoneEnding();
  return (
    <AuthPage title="التحقق بخطوتين" text="اختر طريقة التحقق" contact={contact} onBack={onBack}>
      <View className="gap-3">
        {factors.map((factor) => {
          const { title, name } = describe(factor, nameEnding(factor.phone_ending));
          return (
            <Pressable
              key={factor.id}
              role="button"
              testID={`mfa-factor-${factor.factor_type}-${factor.id}`}
              onPress={async () => setStep(await verifyStep(factor, factors, contact))}
              className="min-h-14 justify-center gap-0.5 rounded-lg border border-outline-200 px-4 py-3 active:bg-background-200 web:hover:bg-background-100"
            >
              <Text className="font-semibold">{title}</Text>
              {name !== '' && <Text className="text-typography-500 text-xs">{name}</Text>}
            </Pressable>
          );
        })}
      </View>
      <MfaHelpText />
    </AuthPage>
  );
};
