/*
 * Walks through naming, enrolling, scanning and verifying, with a single `step` value that decides
 * which view is shown. Enrolling already creates the factor on the server, still unverified, and
 * only a correct first code activates it. If the user closes the dialog in between, the factor
 * remains in the page's list, where it can be resumed until it expires.
 */
import Check from 'lucide-react-native/icons/check';
import Copy from 'lucide-react-native/icons/copy';
import { useState } from 'react';
import { View } from 'react-native';
import { BrandedQrCode } from '#/components/BrandedQrCode';
import { Button, ButtonText } from '#/components/Button';
import { CODE_LENGTH, CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { IconButton } from '#/components/IconButton';
import { Text } from '#/components/Text';
import { useCopyable } from '#/components/useCopyable';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { explainAuthError } from '#/library/session/explainAuthError';
import { changeWithStepUp } from '#/library/session/stepUp';
import { supabase$ } from '#/library/session/supabase';
import { verifyFactor } from '#/library/session/verifyFactor';
import { BusyView, type DialogProps, FailureView, OtherSessionsNote, SuccessView, TO_ADD_FACTOR } from './dialogParts';

type Values = { friendlyName: string; code: string };

type Enrolled = { factorId: string; secret: string; uri: string };
/**
 * `qr` and `verify` both carry the enrolled data, so the user can go back and forth between them
 * without enrolling again. The secret lives only as long as one of these steps is current.
 */
type Step =
  | { name: 'name' }
  | { name: 'busy' }
  | { name: 'failure'; message: string }
  | ({ name: 'qr' | 'verify' } & Enrolled)
  | { name: 'success' };

const BUSY = 'جاري إعداد التحقق بخطوتين...';
const logger = createLogger('Setup2FADialog');

/** Adds an authenticator application in three steps: its name, its secret as a QR code, and its first code. */
export function SetupAuthenticatorDialog({ onClose, onSuccess }: DialogProps) {
  const { numberFormatter } = useLocale();
  const [step, setStep] = useState<Step>({ name: 'name' });

  // Sets `busy` before the first `await`, so the name form is replaced at once and can't be
  // submitted a second time.
  const enroll = async (friendlyName: string) => {
    setStep({ name: 'busy' });
    const { mfa } = supabase$.peek().auth;
    // The enrolment is passed as a function and not as a running call, so that `changeWithStepUp`
    // controls when it runs.
    const { data, error } = await changeWithStepUp(
      () => mfa.enroll({ factorType: 'totp', friendlyName }),
      TO_ADD_FACTOR,
    );
    if (error) {
      logger.error('Failed to enroll TOTP factor', error);
      // This step offers only closing. Another try starts from the name, after the dialog has been
      // opened again.
      setStep({ name: 'failure', message: explainAuthError(error) });
      return;
    }
    // Reloads the page, which also shows factors that aren't activated yet.
    onSuccess();
    // Holds the ID for the verification later on, and the secret and the URI for the scan.
    setStep({ name: 'qr', factorId: data.id, secret: data.totp.secret, uri: data.totp.uri });
  };

  // These early returns also narrow the type: `step.message` and `step.factorId` are available
  // only after the matching check, and the form at the end is left for the `name` step.
  if (step.name === 'busy') return <BusyView text={BUSY} />;
  if (step.name === 'failure') return <FailureView text={step.message} onClose={onClose} />;
  // Keeps the enrolled data and changes only the name of the step. The back button of the next
  // step does the reverse.
  if (step.name === 'qr') return <ScanQrStep {...step} onNext={() => setStep({ ...step, name: 'verify' })} />;
  if (step.name === 'verify') {
    return (
      <FormStep
        intro={`أدخل الرمز المكون من ${numberFormatter.format(CODE_LENGTH)} أرقام من تطبيق المصادقة للتحقق`}
        submitLabel="تفعيل التحقق بخطوتين"
        submitTestID="activate-totp"
        back={{ label: 'رجوع', onPress: () => setStep({ ...step, name: 'qr' }) }}
        onSubmit={async ({ code }) => {
          const error = await verifyFactor({ factorId: step.factorId, code: readCode(code) });
          // The key is the name of the field, so the message belongs to the code input and not to
          // the form as a whole, as it would with `FORM_ERROR`.
          if (error) return { code: explainAuthError(error) };
          onSuccess();
          // The dialog stays open to show the result, and `onClose` is left to the user. The
          // reload above has started by then, so the list behind it can catch up.
          setStep({ name: 'success' });
          return undefined;
        }}
      >
        <CodeField<Values> name="code" testID="totp-code-input" />
        <OtherSessionsNote />
      </FormStep>
    );
  }
  if (step.name === 'success') {
    return (
      <SuccessView
        title="تم تفعيل التحقق بخطوتين"
        text="تم إعداد التحقق بخطوتين بنجاح. سيُطلب منك إدخال رمز من تطبيق المصادقة عند تسجيل الدخول."
        onClose={onClose}
      />
    );
  }
  return (
    <FormStep
      intro="أدخل اسمًا لتعريف تطبيق المصادقة الذي ستستخدمه"
      submitLabel="التالي"
      submitTestID="enroll-totp"
      onSubmit={({ friendlyName }) => {
        const name = friendlyName.trim();
        // A name of spaces only is empty after trimming and is refused here, while " Work " is
        // enrolled as "Work".
        if (!name) return { [FORM_ERROR]: 'يرجى إدخال اسم لتطبيق المصادقة' };
        // Not awaited: the form is finished with its work, and a failure shows up as its own step
        // and not as a form error.
        void enroll(name);
        return undefined;
      }}
    >
      <TextField<Values>
        name="friendlyName"
        label="اسم تطبيق المصادقة"
        placeholder="مثال: تطبيق Google Authenticator على هاتفي"
        validate={required}
        autoFocus
        testID="totp-friendly-name-input"
      />
    </FormStep>
  );
}

/**
 * Offers the same enrolment in two ways: the QR code encodes the whole URI, while the text and the
 * copy button give just the secret for typing it in by hand.
 */
function ScanQrStep({ secret, uri, onNext }: Enrolled & { onNext: () => void }) {
  const { onPress, hasJustBeenCopied } = useCopyable(secret);
  return (
    <View className="gap-4">
      <Text className="text-sm text-typography-600">
        امسح رمز QR باستخدام تطبيق المصادقة (مثل Google Authenticator أو Authy)
      </Text>
      <BrandedQrCode value={uri} label="رمز QR لتطبيق المصادقة" />
      <Text className="text-sm text-typography-600">أو أدخل هذا الرمز يدويًا:</Text>
      <View className="flex-row items-center gap-2">
        <Text selectable className="flex-1 font-mono text-sm" testID="totp-secret">
          {secret}
        </Text>
        <IconButton
          icon={hasJustBeenCopied ? Check : Copy}
          label={hasJustBeenCopied ? 'تم النسخ' : 'نسخ الرمز'}
          testID="copy-totp-secret"
          onPress={onPress}
        />
      </View>
      <Button onPress={onNext} testID="totp-next" className="self-end">
        <ButtonText>التالي</ButtonText>
      </Button>
    </View>
  );
}
