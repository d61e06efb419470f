/*
 * Changes an account's address in two views, chosen by whether the parent already passes a pending
 * new address. The first view only requests the change and reports it; the second appears once the
 * parent supplies that address, so a pending change can be taken up again after the dialog was
 * closed. Codes may be confirmed together or in separate submissions, and accepted ones are
 * remembered while the confirming view is mounted. Beside the code form, the user can have the
 * codes sent again or give up the change.
 */
import { foldEmail } from '@quorvelane/domain/foldEmail';
import { useMutation } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { CodeField, readCode } from '#/components/forms/fieldKit/CodeField';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { FormStep, UNEXPECTED } from '#/components/forms/fieldKit/FormStep';
import { TextField } from '#/components/forms/fieldKit/textFields';
import { required } from '#/components/forms/validators';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { explainFailure } from '#/library/explainFailure';
import { explainAuthError } from '#/library/session/explainAuthError';
import { supabase$ } from '#/library/session/supabase';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { useTracking } from '#/library/tracking/useTracking';
import { UserFacingError } from '#/utils/UserFacingError';
import type { DialogProps } from './dialogParts';
import { explainRefusal } from './explainRefusal';
import { isConfirmedAlready } from './isConfirmedAlready';

type Values = { newEmail: string; currentCode?: string; newCode?: string };

/**
 * An empty new address means that no change is pending. An empty current address means that the
 * account is getting its first one, and then a single code is asked for.
 */
type Props = DialogProps & { email: string; newEmail: string };

/** Asks for the new address, then for the codes that were sent to the old and the new one. */
export const ChangeEmailDialog = (props: Props) =>
  props.newEmail ? <ConfirmChange {...props} /> : <RequestChange {...props} />;

function RequestChange({ email, onSuccess }: Props) {
  const { trackEvent } = useTracking();
  return (
    <FormStep
      intro="سنرسل رمزًا إلى بريدك الحالي وآخر إلى البريد الجديد لتأكيد التغيير."
      submitLabel="إرسال رمز التحقق"
      submitTestID="request-email-change"
      onSubmit={async ({ newEmail }) => {
        // The server sends no code for the current address.
        if (foldEmail(newEmail) === email) return { newEmail: 'هذا هو بريدك الحالي.' };
        const { error } = await supabase$.peek().auth.updateUser({ email: newEmail });
        if (error) return explainRefusal(error, 'newEmail');
        trackEvent('security:email_change_requested');
        // The dialog isn't closed here: the parent is expected to pass the new address, which
        // swaps this view for the confirming one.
        onSuccess();
        return undefined;
      }}
    >
      <TextField<Values>
        name="newEmail"
        label="البريد الإلكتروني الجديد"
        inputMode="email"
        autoComplete="email"
        autoCapitalize="none"
        validate={required}
        autoFocus
        testID="new-email-input"
      />
    </FormStep>
  );
}

/**
 * Its type also describes the texts for a first address where they are passed on, so both objects
 * need the same keys.
 */
const CHANGE = {
  intro: 'يلزم الرمز المرسل إلى كل من العنوانين لتغيير بريدك إلى',
  resend: 'إعادة إرسال الرمزين',
  sent: 'أُرسل رمزان جديدان.',
  cancel: 'إلغاء تغيير البريد',
};
/** Texts for an account's first address, which needs no code from an old one. */
const ADDITION = {
  intro: 'يلزم الرمز المرسل إلى',
  resend: 'إعادة إرسال الرمز',
  sent: 'أُرسل رمز جديد.',
  cancel: 'إلغاء إضافة البريد',
};

/**
 * Judged after readCode, so input in which it finds no code counts as empty, like an untouched
 * field.
 */
const isFilled = (code: string | undefined) => readCode(code) !== '';

function ConfirmChange({ email, newEmail, onClose, onSuccess }: Props) {
  const { auth } = supabase$.peek();
  const copy = email ? CHANGE : ADDITION;
  const [notice, setNotice] = useState('');
  // Accepted codes by address. A code works only once, so a retry sends only the one that was refused.
  const accepted = useRef(new Map<string, string>());

  // A ref and not state, because verify sets it and the same submission reads it afterwards; state
  // would still show that closure its old value.
  const isComplete = useRef(false);

  // Resolves with null if the form may go on, or with the error to show. Null therefore also
  // covers a blank code and one that was accepted before.
  const verify = async (address: string, typed: string | undefined) => {
    const token = readCode(typed);
    // Suppose the current address's code was accepted and the new one's refused. On the retry the
    // first still matches its entry and is skipped, so only the corrected code is sent. A
    // different code for an accepted address is sent again.
    if (!token || accepted.current.get(address) === token) return null;
    const { data, error } = await auth.verifyOtp({ type: 'email_change', email: address, token });
    if (!error) accepted.current.set(address, token);
    // The other address may have been confirmed earlier, in a dialog that was closed since.
    isComplete.current = error ? await isConfirmedAlready(error, { email: newEmail }) : data.user?.email === newEmail;
    // Once the change is complete, an error about a single code no longer matters and is dropped.
    return isComplete.current ? null : error;
  };

  return (
    <FormStep
      intro={copy.intro}
      contact={<SensitiveText className="text-sm">{newEmail}</SensitiveText>}
      submitLabel="تأكيد"
      submitTestID="verify-email-change"
      // One that leaves the dialog would be taken for the one that gives up the change.
      back={null}
      otherWays={<OtherWays newEmail={newEmail} copy={copy} onCancelled={onClose} />}
      onSubmit={async ({ currentCode, newCode }, form) => {
        setNotice('');
        const wanted = email ? [currentCode, newCode] : [newCode];
        // One code is enough to go on, since the two may be entered in separate submissions.
        if (!wanted.some(isFilled)) return { [FORM_ERROR]: 'أدخل رمز التحقق لأحد البريدين على الأقل' };
        // The addresses are checked in turn, not in parallel. A refusal here returns before the
        // new address's code is sent, so that code remains unused for the next try.
        const currentError = email ? await verify(email, currentCode) : null;
        if (currentError) return { currentCode: `البريد الحالي: ${explainAuthError(currentError)}` };
        const newError = await verify(newEmail, newCode);
        if (newError) return { newCode: `البريد الجديد: ${explainAuthError(newError)}` };
        // Reported after partial progress too, so the parent must not take it to mean that the
        // address has changed.
        onSuccess();
        // Closes if the service reports the new address as current, or if all required codes were
        // filled in and passed. If only one of two was entered and the account still has its old
        // address, the dialog stays open with empty fields and a notice.
        if (isComplete.current || wanted.every(isFilled)) onClose();
        else {
          // Deferred to a later task so that the fields are emptied after the submission has
          // settled. The accepted codes live in the ref and survive the reset.
          setTimeout(form.reset);
          setNotice('تم التحقق بنجاح. قد يتطلب إتمام التغيير تأكيد البريد الآخر أيضًا.');
        }
        return undefined;
      }}
    >
      {email ? (
        <CodeField<Values>
          name="currentCode"
          label="الرمز المرسل إلى بريدك الحالي"
          validate={undefined}
          testID="current-email-code-input"
        />
      ) : null}
      <CodeField<Values>
        name="newCode"
        label="الرمز المرسل إلى البريد الجديد"
        validate={email ? undefined : required}
        autoFocus={!email}
        testID="new-email-code-input"
      />
      {notice ? (
        <Text role="status" className="mb-2 text-sm text-success-800">
          {notice}
        </Text>
      ) : null}
    </FormStep>
  );
}

type OtherWaysProps = { newEmail: string; copy: typeof CHANGE; onCancelled: () => void };

function OtherWays({ newEmail, copy, onCancelled }: OtherWaysProps) {
  const { account } = useTRPC();
  // Without a network the requests fail at once instead of waiting for one.
  const networkMode = 'always';
  // Only a successful cancellation closes the dialog; after a failure it stays open and shows the
  // reason below the buttons.
  const cancel = useMutation(account.cancelEmailChange.mutationOptions({ networkMode, onSuccess: onCancelled }));
  const resend = useMutation({
    networkMode,
    mutationFn: async () => {
      // Requesting the same address again makes the service send fresh codes, so no separate
      // resend call is needed.
      const { error } = await supabase$.peek().auth.updateUser({ email: newEmail });
      // The auth client returns its errors, but the mutation counts as failed only if its function
      // throws.
      if (error) throw new UserFacingError(explainAuthError(error));
    },
  });
  // One message is shown at a time, and a failed cancellation takes precedence. A mutation's error
  // clears when it is started again.
  const problem = cancel.error ?? resend.error;
  return (
    <View className="gap-2">
      <View className="flex-row flex-wrap gap-4">
        <Button variant="link" action="secondary" isLoading={resend.isPending} onPress={() => resend.mutate()}>
          <ButtonText>{copy.resend}</ButtonText>
        </Button>
        <Button
          variant="link"
          action="negative"
          isLoading={cancel.isPending}
          testID="cancel-email-change"
          onPress={() => cancel.mutate()}
        >
          <ButtonText>{copy.cancel}</ButtonText>
        </Button>
      </View>
      {resend.isSuccess && <Text className="text-sm text-success-800">{copy.sent}</Text>}
      {problem && (
        <Text role="alert" className="text-error-700 text-sm">
          {explainFailure(problem, UNEXPECTED)}
        </Text>
      )}
    </View>
  );
}
