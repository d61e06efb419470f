/*
 * Walks the user through naming and registering a passkey as a small state machine. The form hands
 * a trimmed name to `register`, which shows the busy view while `registerPasskey` runs and then
 * moves to success or error. Retrying leads from the error back to the form. A device without
 * passkey support gets a notice instead of any step.
 */
import { useState } from 'react';
import { FormStep } from '#/components/forms/fieldKit/FormStep';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { NonIdealState } from '#/components/NonIdealState';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { isPasskeySupported, registerPasskey } from '#/library/session/passkeys/passkeyClient';
import { BusyView, type DialogProps, FailureView, SuccessView } from './dialogParts';

type Values = { friendlyName: string };

/**
 * Each step carries just the data that its view needs, so a message can't exist without an error,
 * nor a registered name without a success.
 */
type Step =
  | { name: 'name' }
  | { name: 'registering' }
  | { name: 'success'; friendlyName: string }
  | { name: 'error'; message: string };

const logger = createLogger('SetupPasskeyDialog');

/** Registers a passkey of this device for the account. */
export function SetupPasskeyDialog({ onClose, onSuccess }: DialogProps) {
  const [step, setStep] = useState<Step>({ name: 'name' });

  // Failures of `registerPasskey` end in the error step instead of a rejected promise, which is
  // why the form may call this without awaiting it.
  const register = async (name: string) => {
    setStep({ name: 'registering' });
    try {
      const { friendly_name } = await registerPasskey(name);
      // The name in the answer wins over the typed one, which steps in if the answer's is empty or
      // missing.
      setStep({ name: 'success', friendlyName: friendly_name || name });
    } catch (error) {
      logger.error('Registration failed', error);
      setStep({ name: 'error', message: explainFailure(error, 'حدث خطأ غير متوقع') });
    }
  };

  // Stands after `useState`, since hooks must run in the same order at every render.
  if (!isPasskeySupported()) {
    return (
      <NonIdealState
        variant="compact"
        title="غير متاح"
        subtitle="مفاتيح المرور غير مدعومة على هذا الجهاز."
        action={{ label: 'حسنًا', onPress: onClose }}
      />
    );
  }
  if (step.name === 'registering') return <BusyView text="جاري تسجيل مفتاح المرور..." />;
  if (step.name === 'error') {
    return <FailureView text={step.message} onClose={onClose} onRetry={() => setStep({ name: 'name' })} />;
  }
  if (step.name === 'success') {
    return (
      <SuccessView
        title="تم تسجيل مفتاح المرور"
        text={`يمكنك الآن استخدام مفتاح المرور "${step.friendlyName}" لتسجيل الدخول.`}
        onClose={() => {
          onSuccess();
          onClose();
        }}
      />
    );
  }
  return (
    <FormStep
      intro="سجّل مفتاح مرور لتسجيل الدخول باستخدام بصمة الإصبع أو الوجه أو مفتاح أمان."
      submitLabel="تسجيل مفتاح المرور"
      submitTestID="register-passkey"
      onSubmit={({ friendlyName }) => {
        // `required` checks the raw input, while this check also stops a name that is empty once
        // trimmed: "  " becomes "" and gets the field error.
        const name = friendlyName.trim();
        if (!name) return { friendlyName: 'يرجى إدخال اسم لمفتاح المرور' };
        void register(name);
        return undefined;
      }}
    >
      <TextField<Values>
        name="friendlyName"
        label="اسم مفتاح المرور"
        placeholder="مثال: بصمة الإصبع على اللابتوب"
        validate={required}
        autoFocus
        testID="passkey-friendly-name-input"
      />
    </FormStep>
  );
}
