import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import { BAN_FORM_DEFAULTS, banFormSchema } from '@quorvelane/superadmin-db/bans';
import { View } from 'react-native';
import type { z } from 'zod';
import { TanStackFormLayer } from '../../../components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '../../../components/forms/appForm/useAppForm';
import { errorMessage } from '../../../components/forms/errorMessage';
import { useFormError } from '../../../components/forms/useFormError';
import { Text } from '../../../components/Text';
import { usePlatformStepUp } from '../frame/usePlatformStepUp';
import { banReasonOptions } from './banReasonOptions';

const NOT_VERIFIED = 'لم يكتمل تأكيد الهوية، ولم يُنفَّذ الإجراء.';

export type LayerState = { isOpen: boolean; onClose: () => void };

type Props = LayerState & {
  title: string;
  /** What becomes of those whom it concerns. */
  consequences: string;
  consequencesTestID?: string;
  /** Begins the test ids of the reasons to choose from. Without it there is no choice: a ban is lifted. */
  reasonPrefix?: string;
  note: { label: string; helperText?: string; placeholder?: string; testID: string };
  submitLabel: string;
  permission: PlatformPermission;
  /** Completes the question for the second factor. */
  stepUpReason: string;
  /** What to say of a failure without a sentence of its own. */
  failure: string;
  send: (decision: z.output<typeof banFormSchema>) => Promise<unknown>;
};

/** Bans somebody or something, or lifts a ban, once the operator has given a reason and shown a second factor. */
export function BanDecisionLayer({
  title,
  consequences,
  consequencesTestID,
  reasonPrefix,
  note,
  submitLabel,
  permission,
  stepUpReason,
  failure,
  send,
  isOpen,
  onClose,
}: Props) {
  const { error, setError, clearError } = useFormError();
  const { guard } = usePlatformStepUp(permission, { reason: stepUpReason });
  const form = useAppForm({
    defaultValues: BAN_FORM_DEFAULTS,
    validators: { onSubmit: banFormSchema },
    onSubmit: async ({ value: { reason, note: typed } }) => {
      clearError();
      try {
        const { ran } = await guard(() => send({ reason, note: typed.trim() }));
        if (ran) onClose();
        else setError(NOT_VERIFIED);
      } catch (refusal) {
        setError(errorMessage(refusal, failure));
      }
    },
  });
  return (
    <TanStackFormLayer
      form={form}
      title={title}
      isOpen={isOpen}
      onClose={onClose}
      footer={
        <View className="flex-1">
          <form.FormFooter
            onCancel={onClose}
            submitLabel={submitLabel}
            stepUp={permission}
            error={error ?? undefined}
          />
        </View>
      }
    >
      <Text testID={consequencesTestID} className="mb-4 text-sm text-typography-500">
        {consequences}
      </Text>
      {reasonPrefix && (
        <form.AppField name="reason">
          {(field) => <field.RadioGroupField label="سبب الحظر" options={banReasonOptions(reasonPrefix)} />}
        </form.AppField>
      )}
      <form.AppField name="note">{(field) => <field.TextAreaField {...note} />}</form.AppField>
    </TanStackFormLayer>
  );
}
