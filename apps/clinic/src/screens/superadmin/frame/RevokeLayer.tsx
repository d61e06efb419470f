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

export const revokeFormSchema = z.object({
  reason: z.string().trim().min(REASON_LENGTH.min, 'اذكر سبب الحذف').max(REASON_LENGTH.max, 'السبب طويل جداً'),
});

type Props = {
  title: string;
  /** What goes, and what stays. */
  consequences: string;
  reason: { label: string; placeholder: string; testID: string };
  submitLabel: string;
  permission: PlatformPermission;
  /** Completes the question for the second factor. */
  stepUpReason: string;
  /** What to say when it was not shown. */
  refusal: string;
  /** What to say of a failure without a sentence of its own. */
  failure: string;
  send: (reason: string) => Promise<unknown>;
  trigger: (props: TriggerProps) => ReactNode;
  testID: string;
};

/** Deletes what the server made for operators, once a reason was given and a second factor shown. */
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
        const { ran } = await guard(() => send(value.reason.trim()));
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
