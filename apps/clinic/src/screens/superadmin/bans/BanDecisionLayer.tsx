import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import { BAN_FORM_DEFAULTS, type BanReason, banFormSchema, optionalNoteSchema } from '@quorvelane/superadmin-db/bans';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import type { z } from 'zod';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { Text } from '#/components/Text';
import { usePlatformStepUp } from '../frame/usePlatformStepUp';
import { banReasonOptions } from './banReasonOptions';

const withOptionalNote = banFormSchema.extend({ note: optionalNoteSchema });
const NOT_VERIFIED = 'لم يكتمل تأكيد الهوية، ولم يُنفَّذ الإجراء.';

export type LayerState = { isOpen: boolean; onClose: () => void };

type Props = LayerState & {
  title: string;
  /** Says what the decision means for those whom it concerns. */
  consequences: string;
  consequencesTestID?: string;
  /** Begins the test ids of the reasons to choose from. Without it no reason is chosen, as when a ban is lifted. */
  reasonPrefix?: string;
  /** The reason that is selected at first. */
  likelyReason?: BanReason;
  note: { label: string; helperText?: string; placeholder?: string; isOptional?: boolean; testID: string };
  submitLabel: string;
  permission: PlatformPermission;
  /** Says, where a second factor is asked for, what it is needed for. */
  stepUpReason: string;
  /** Shown for a failure that has no message for users. */
  failure: string;
  send: (decision: z.output<typeof banFormSchema>) => Promise<unknown>;
  /** Further choices, before the reason. */
  children?: ReactNode;
};

/** Bans an account or clinic, lifts a ban or decides against one, after a reason and a second factor. */
export function BanDecisionLayer({
  title,
  consequences,
  consequencesTestID,
  reasonPrefix,
  likelyReason = BAN_FORM_DEFAULTS.reason,
  note,
  submitLabel,
  permission,
  stepUpReason,
  failure,
  send,
  isOpen,
  onClose,
  children,
}: Props) {
  const { error, setError, clearError } = useFormError();
  const { guard } = usePlatformStepUp(permission, { reason: stepUpReason });
  const form = useAppForm({
    defaultValues: { ...BAN_FORM_DEFAULTS, reason: likelyReason },
    validators: { onSubmit: note.isOptional ? withOptionalNote : banFormSchema },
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
          <form.FormFooter submitLabel={submitLabel} stepUp={permission} error={error ?? undefined} />
        </View>
      }
    >
      <Text testID={consequencesTestID} className="mb-4 text-sm text-typography-500">
        {consequences}
      </Text>
      {children}
      {reasonPrefix && (
        <form.AppField name="reason">
          {(field) => <field.RadioGroupField label="سبب الحظر" options={banReasonOptions(reasonPrefix)} />}
        </form.AppField>
      )}
      <form.AppField name="note">{(field) => <field.TextAreaField {...note} />}</form.AppField>
    </TanStackFormLayer>
  );
}
