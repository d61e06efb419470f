/*
 * Collects a reason for a deletion and sends it once the step-up for the given permission has
 * passed. The form checks the reason against `revokeFormSchema`, then hands `send` to the guard of
 * usePlatformStepUp, which either runs it or reports that the second factor was not given. Success
 * resets the form and closes the layer; a refusal or a failure leaves it open, with the reason as
 * typed and a message in the footer.
 */
import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import { REASON_LENGTH } from '@quorvelane/superadmin-db/reasonLength';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { z } from 'zod';
import { FormFooter } from '#/components/forms/appForm/FormFooter';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import type { TriggerProps } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import { usePlatformStepUp } from './usePlatformStepUp';

/**
 * Trimming comes before the length checks, so a reason of spaces alone counts as zero characters
 * and is judged by `min`.
 */
export const revokeFormSchema = z.object({
  reason: z.string().trim().min(REASON_LENGTH.min, 'اذكر سبب الحذف').max(REASON_LENGTH.max, 'السبب طويل جداً'),
});

type Props = {
  title: string;
  /** Says what is deleted, and what stays. */
  consequences: string;
  reason: { label: string; placeholder: string; testID: string };
  submitLabel: string;
  permission: PlatformPermission;
  /** Says, where a second factor is asked for, what it is needed for. */
  stepUpReason: string;
  /** Shown if the second factor was not given. */
  refusal: string;
  /** Shown for a failure that has no message for users. */
  failure: string;
  /**
   * Has to reject if the deletion fails: whatever it resolves to is ignored, and the layer closes
   * as after a success.
   */
  send: (reason: string) => Promise<unknown>;
  trigger: (props: TriggerProps) => ReactNode;
  testID: string;
};

/** Deletes clinics and accounts that the server made for operators, after a reason and a second factor. */
export function RevokeLayer({
  title,
  consequences,
  reason,
  submitLabel,
  permission,
  stepUpReason,
  refusal,
  failure,
  send,
  trigger,
  testID,
}: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const { guard } = usePlatformStepUp(permission, { reason: stepUpReason });
  const { error, setError, clearError } = useFormError();
  const form = useAppForm({
    defaultValues: { reason: '' },
    validators: { onSubmit: revokeFormSchema },
    onSubmit: async ({ value }) => {
      clearError();
      try {
        // Trimmed again, because the form validates with the schema but passes on the value as it
        // was typed.
        const { ran } = await guard(() => send(value.reason.trim()));
        // `ran` is false only if the second factor was not given. A failure of `send` itself is
        // thrown and ends in the catch below.
        if (!ran) return setError(refusal);
        form.reset();
        setIsOpen(false);
      } catch (problem) {
        setError(errorMessage(problem, failure));
      }
    },
  });
  return (
    <TanStackFormLayer
      form={form}
      title={title}
      isOpen={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={() => {
        clearError();
        setIsOpen(false);
      }}
      trigger={trigger}
      testID={testID}
      footer={
        <View className="flex-1">
          <FormFooter submitLabel={submitLabel} stepUp={permission} error={error ?? undefined} />
        </View>
      }
    >
      <Text className="mb-4 text-error-600 text-sm">{consequences}</Text>
      <form.AppField name="reason">{(field) => <field.TextAreaField {...reason} isRequired autoFocus />}</form.AppField>
    </TanStackFormLayer>
  );
}
