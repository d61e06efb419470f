/*
 * Leads through verifying a clinic phone number in two steps: entering the number, then entering
 * the code sent to it. The parent holds the current step and whether the layer is open, while each
 * attempt holds the number awaiting its code and the error, which both steps share. Submitting a
 * number saves it, asks for a code and moves on to the code step; a number the server already
 * knows as verified skips that. Either way success ends in `finish`, which reports the number and
 * closes the layer. Server answers can arrive after closing, so some steps first check whether the
 * attempt is still mounted.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import { retryAfterSecondsOf } from '@quorvelane/domain/teamPolicies';
import { mobilePhoneSchema } from '@quorvelane/phone/mobilePhoneSchema';
import { examplePhoneNumber, formatPhoneOrThrow, toInternationalPhone } from '@quorvelane/phone/phoneNumbers';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { errorMessage } from '#/components/forms/errorMessage';
import { CODE_LENGTH, CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { useFormError } from '#/components/forms/useFormError';
import { useResendCountdown } from '#/components/forms/useResendCountdown';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { Text } from '#/components/Text';
import { keepGroupsInOrder } from '#/components/TextBox';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import { retryAfterPhrase } from '#/library/locale/retryAfterPhrase';
import { usePluralFormatting } from '#/library/locale/usePluralFormatting';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import { createLogger } from '#/library/logging/createLogger';
import { useUpsertOrgPhoneNumber, useVerifyOrgPhone } from './orgPhoneMutations';
import { useKeepVerified } from './useOrgPhoneNumbers';
import { type AwaitedPhone, CODE_NOT_SENT, useSendCode } from './useSendCode';

export type VerificationStep = 'phone' | 'code';

type Props = {
  isOpen: boolean;
  step: VerificationStep;
  /**
   * The step belongs to the parent, so that it can open the layer directly at the code step for a
   * number that is already saved.
   */
  onStepChange: (step: VerificationStep) => void;
  /** For the step "code": the clinic's number to which a code was sent. */
  awaited?: AwaitedPhone;
  /**
   * Called before `onClose`, and also when the answer arrives after the layer was closed, since
   * the number is verified all the same.
   */
  onVerified: (phoneNumberId: string) => void;
  onClose: () => void;
};

const logger = createLogger('OrgPhoneVerificationLayer');

/** Adds a phone number to the clinic and verifies it by a code. If it is closed early, the number stays unverified. */
export function OrgPhoneVerificationLayer({ isOpen, ...props }: Props) {
  // Unmounted while closed, so that the next attempt starts with fresh state.
  if (!isOpen) return null;
  return (
    <ResponsiveLayer title="توثيق رقم العيادة" isOpen onClose={props.onClose} testID="org-phone-verification">
      <Attempt {...props} />
    </ResponsiveLayer>
  );
}

function Attempt({ step, onStepChange, awaited: given, onVerified, onClose }: Omit<Props, 'isOpen'>) {
  // The prop is only the starting value. From here on the attempt keeps its own number, which
  // changes when another one is submitted or a new code is sent.
  const [awaited, setAwaited] = useState(given);
  const country = useHomeCountry();
  const { error, setError, clearError } = useFormError();
  const { mutateAsync: save } = useUpsertOrgPhoneNumber();
  const { mutateAsync: verify } = useVerifyOrgPhone();
  const { sendCode, isPending: isSending } = useSendCode();
  const keepVerified = useKeepVerified();

  // The server may answer after the layer was closed; that must not close one that was opened since.
  const isGone = useRef(false);
  useEffect(() => {
    // Set again on mounting, because React's Strict Mode runs the cleanup once and then the effect
    // again in development; without this line the attempt would count as gone from the start.
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);
  // The number is first kept as verified on this device, since its synced row may lag behind;
  // whoever handles `onVerified` can then already treat it as verified. Only the closing depends
  // on whether the attempt is still mounted.
  const finish = (phone: Pick<AwaitedPhone, 'id' | 'value'>) => {
    keepVerified(phone);
    onVerified(phone.id);
    if (!isGone.current) onClose();
  };

  const submitPhone = async ({ phone }: { phone?: string }) => {
    clearError();
    try {
      // Throws for an invalid number, so the catch below reports it before anything is saved.
      const value = mobilePhoneSchema.parse(withCountry(phone, country));
      const { phoneNumberId, isVerified } = await save({ phone: value });
      // No code is needed for a number that the server reports as verified already.
      if (isVerified) return finish({ id: phoneNumberId, value });
      // If the layer was closed during the save, no code is sent for it.
      if (isGone.current) return;
      // The step changes only after the code was sent and the number is set, as the code step
      // shows both the number and its countdown. If sending fails, the person stays at the first
      // step with an error, although the number has been saved; submitting again saves and sends
      // once more.
      setAwaited(await sendCode({ id: phoneNumberId, value }));
      onStepChange('code');
    } catch (failure) {
      logger.error('Failed to send a code to the clinic phone', failure);
      setError(errorMessage(failure, CODE_NOT_SENT));
    }
  };

  const submitCode = async ({ code }: { code?: string }) => {
    clearError();
    // The parent can choose the code step without giving a number, in which case there is nothing
    // to verify.
    if (!awaited) return setError('لم يُحفظ رقم الهاتف بعد. عُد إلى الخطوة السابقة.');
    try {
      // The code may be typed with spaces or Arabic digits; `readCode` reduces it to what the
      // server expects, such as 123456.
      await verify({ phoneNumberId: awaited.id, code: readCode(code) });
      finish(awaited);
    } catch (failure) {
      logger.error('Failed to verify clinic phone', failure);
      setError(errorMessage(failure, 'تعذّر توثيق رقم الهاتف.'));
    }
  };

  const resend = async () => {
    if (!awaited) return;
    clearError();
    try {
      // The answer carries a new time for the next request, which starts the countdown again.
      setAwaited(await sendCode(awaited));
    } catch (failure) {
      const seconds = retryAfterSecondsOf(failure);
      // A refusal can say how long to wait. With 60 seconds, the next request is possible 60,000
      // milliseconds from now, and the countdown takes the place of the button until then. The
      // number itself stays the same.
      if (seconds) setAwaited({ ...awaited, resendAt: Date.now() + seconds * 1000 });
      setError(errorMessage(failure, CODE_NOT_SENT));
    }
  };

  // The number step gets the awaited number, so that going back shows what was entered. The error
  // is cleared on the way, since it would otherwise appear below the other step's field.
  return step === 'phone' ? (
    <PhoneStep value={awaited?.value} onSubmit={submitPhone} error={error} />
  ) : (
    <CodeStep
      awaited={awaited}
      error={error}
      onSubmit={submitCode}
      isSending={isSending}
      onResend={resend}
      onBack={() => {
        clearError();
        onStepChange('phone');
      }}
    />
  );
}

type StepProps<Values> = { error: string | null; onSubmit: (values: Values) => Promise<void> };

/** Adds the country code to a number that was typed without one, as people dial it. */
const withCountry = (typed: string | null | undefined, country: string | null) =>
  typed?.trim() ? toInternationalPhone(typed, country) : '';

/**
 * Field check, regrouping and submission share `withCountry` and the same schema, so a number
 * accepted in the field is also accepted on submission.
 */
function PhoneStep({ value, ...form }: StepProps<{ phone?: string }> & { value?: string }) {
  const country = useHomeCountry();
  const { numberFormatter } = useLocale();
  const write = (phone: string) => withLocalDigits(phone, numberFormatter);
  // Doesn't throw, unlike the parse on submission, because it also runs on unfinished input.
  const read = (typed: string | null | undefined) => mobilePhoneSchema.safeParse(withCountry(typed, country));
  // Regroups a number only once it is valid: +963944111222 is shown in the groups 963, 944, 111
  // and 222. Anything else is returned as typed, so unfinished input isn't disturbed.
  const putInOrder = (typed: string) => {
    const { data } = read(typed);
    return data ? write(formatPhoneOrThrow(data)) : typed;
  };
  // The field starts with the clinic's country code, which people can overwrite.
  const begun = value ?? `${toInternationalPhone('', country)} `;
  return (
    <FormStep
      key="phone"
      intro="يصل إلى هذا الرقم رمز تحقق. بعد إدخاله تذكر الرسائل الرقم ليتّصل به المرضى."
      submitLabel="إرسال رمز التحقق"
      submitTestID="send-org-phone-code"
      initialValues={{ phone: putInOrder(write(begun)) }}
      {...form}
    >
      <TextField<{ phone: string }>
        name="phone"
        label="رقم الجوّال"
        helperText={`مثال: ${isolateLtr(keepGroupsInOrder(write(examplePhoneNumber(country).international)))}`}
        inputMode="tel"
        isLeftToRight
        autoComplete="tel"
        autoFocus
        validate={(typed: string) => read(typed).error?.issues[0]?.message}
        putInOrder={putInOrder}
        testID="org-phone-input"
      />
    </FormStep>
  );
}

type CodeStepProps = StepProps<{ code?: string }> & {
  awaited?: AwaitedPhone;
  isSending: boolean;
  onResend: () => void;
  onBack: () => void;
};

function CodeStep({ awaited, isSending, onResend, onBack, ...form }: CodeStepProps) {
  const { numberFormatter } = useLocale();
  const formatting = usePluralFormatting();
  // Above 0, a text with the remaining time stands where the button for a new code would be. The
  // wrapper around both has a minimum height, so the form hardly moves when they change places.
  const seconds = useResendCountdown(awaited?.resendAt);
  return (
    <FormStep
      key="code"
      intro="أُرسل رمز التحقق في رسالة نصية إلى"
      contact={<PhoneNumber value={awaited?.value} className="text-sm" />}
      submitLabel="توثيق الرقم"
      submitTestID="verify-org-phone"
      back={{ label: 'تغيير الرقم', onPress: onBack }}
      otherWays={
        <View className="-mt-2 mb-2 min-h-9 items-start justify-center">
          {seconds > 0 ? (
            <Text className="text-sm text-typography-600">
              يمكن طلب رمز جديد بعد {retryAfterPhrase(seconds, formatting)}.
            </Text>
          ) : (
            <Button
              variant="link"
              size="sm"
              className="px-0"
              isLoading={isSending}
              onPress={onResend}
              testID="resend-org-phone-code"
            >
              <ButtonText>إرسال رمز جديد</ButtonText>
            </Button>
          )}
        </View>
      }
      {...form}
    >
      <CodeField<{ code: string }>
        name="code"
        placeholder={`الرمز المكوّن من ${numberFormatter.format(CODE_LENGTH)} أرقام`}
        testID="org-phone-code"
      />
    </FormStep>
  );
}
