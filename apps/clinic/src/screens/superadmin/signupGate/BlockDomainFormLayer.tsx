/*
 * Sends a domain and a reason to be blocked, in up to two rounds. If the server refuses with the
 * code for existing accounts, its message appears as a warning with a checkbox, and the operator
 * submits again with the acknowledgement. Other failures appear in the footer. The caller owns
 * `isOpen`, while the warning, the error and the typed texts live here.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { useState } from 'react';
import { z } from 'zod';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { NoticeBox } from '#/components/NoticeBox';
import { Text } from '#/components/Text';
import { refusalCode } from '#/library/api/refusalCode';
import type { AddingFormProps } from '../frame/AddingScreen';
import { useBlockDomain } from './gateData';
import { reasonSchema, SAMPLE_DOMAIN, SAMPLE_PROVIDER } from './gateTexts';

/**
 * `acknowledge` may be false, since only the server's refusal tells whether it is needed. The
 * domain is measured without its outer spaces, so ' ab ' counts as two characters and fails; its
 * form is not checked further here.
 */
const schema = z.object({
  domain: z.string().refine((domain) => domain.trim().length >= 3, `أدخل نطاقًا مثل ${isolateLtr(SAMPLE_DOMAIN)}`),
  reason: reasonSchema('اكتب سبب الحظر'),
  acknowledge: z.boolean(),
});

/** Whether the server refuses because people have accounts at the domain, which the operator must acknowledge. */
const needsAcknowledgement = (failure: unknown) => refusalCode(failure) === 'PRECONDITION_FAILED';

/** Blocks a domain. Closing the form keeps its texts, but not the acknowledgement: it counts for one domain only. */
export function BlockDomainFormLayer({ isOpen, onOpen, onClose, trigger }: AddingFormProps) {
  const { error, setError, clearError } = useFormError();
  // Null hides both the notice and the checkbox. Submitting does not clear it, so the checkbox
  // stays in view during the second attempt; `close` does.
  const [warning, setWarning] = useState<string | null>(null);
  const { mutateAsync } = useBlockDomain();
  const form = useAppForm({
    defaultValues: { domain: '', reason: '', acknowledge: false },
    validators: { onSubmit: schema },
    // For a domain with accounts, the first round sends `acknowledge` as false and ends in the
    // warning. Once the box is ticked, the second round sends the same texts with true.
    onSubmit: async ({ value: { domain, reason, acknowledge } }) => {
      clearError();
      try {
        await mutateAsync({ domain, reason, acknowledgeExistingAccounts: acknowledge });
        // Empties the domain and the reason too, which `close` alone would keep for the next
        // opening.
        form.reset();
        close();
      } catch (failure) {
        const message = errorMessage(failure, 'تعذّر حظر النطاق');
        // This refusal can be answered by the operator, so it goes to the notice beside the
        // checkbox and not to the footer.
        if (needsAcknowledgement(failure)) setWarning(message);
        else setError(message);
      }
    },
  });
  // Used by `onSubmit` above, although it is declared after it: a submission runs after the
  // render, when this constant has its value.
  const close = () => {
    clearError();
    setWarning(null);
    // Sets this field alone, so that a form closed halfway still has its domain and reason when it
    // is opened again.
    form.setFieldValue('acknowledge', false);
    onClose();
  };
  // `canClose` reads the form's state when it is called, not when the layer was rendered, so a
  // submission that has just begun already counts.
  return (
    <TanStackFormLayer
      form={form}
      title="حظر نطاق بريد"
      trigger={trigger}
      isOpen={isOpen}
      onOpen={onOpen}
      onClose={close}
      canClose={() => !form.state.isSubmitting}
      footer={<form.FormFooter submitLabel="حظر" error={error ?? undefined} />}
      testID="block-domain"
    >
      <form.AppField name="domain">
        {(field) => (
          <field.TextField
            label="النطاق"
            placeholder={SAMPLE_DOMAIN}
            helperText={`يشمل الحظر النطاقات الفرعية أيضًا (${isolateLtr(`mail.${SAMPLE_DOMAIN}`)}).`}
            isLeftToRight
            autoCapitalize="none"
            autoCorrect={false}
            keyboardType="email-address"
            autoFocus
            testID="block-domain-input"
          />
        )}
      </form.AppField>
      <form.AppField name="reason">
        {(field) => (
          <field.TextAreaField
            label="السبب"
            placeholder="٤٠ حسابًا خلال ساعة من هذا النطاق"
            testID="block-domain-reason"
          />
        )}
      </form.AppField>
      {warning !== null && (
        <>
          <NoticeBox tone="warning" icon={TriangleAlert} testID="block-domain-warning">
            {warning}
          </NoticeBox>
          <form.AppField name="acknowledge">
            {(field) => (
              <field.CheckboxField
                label="أنا متأكّد — احظر النطاق رغم الحسابات المسجّلة"
                testID="block-domain-acknowledge"
              />
            )}
          </form.AppField>
        </>
      )}
      <Text className="text-typography-500 text-xs">
        {`يسري الحظر خلال دقيقة دون الحاجة إلى إصدار جديد. مزوّدو البريد المعروفون (مثل ${isolateLtr(SAMPLE_PROVIDER)}) لا يمكن حظرهم.`}
      </Text>
    </TanStackFormLayer>
  );
}
