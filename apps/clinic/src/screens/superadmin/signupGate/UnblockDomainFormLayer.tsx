/*
 * Asks for a reason, lifts an operator's block on one domain, and then either closes or explains
 * that the domain is still refused. The mutation's answer decides which: if it names an entry of
 * the built-in list, the same layer swaps its field and footer for a notice and a button that
 * dismisses it. A failure keeps the form in place with its message in the footer.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import { useState } from 'react';
import { z } from 'zod';
import { Button, ButtonText } from '#/components/Button';
import { TanStackFormLayer } from '#/components/forms/appForm/TanStackFormLayer';
import { useAppForm } from '#/components/forms/appForm/useAppForm';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { Text } from '#/components/Text';
import { useUnblockDomain } from './gateData';
import { reasonSchema } from './gateTexts';

const schema = z.object({ reason: reasonSchema('اكتب سبب رفع الحظر') });

type Props = { domain: string; isOpen: boolean; onClose: () => void };

/** Lifts an operator's block, and says if the built-in list still blocks the domain. */
export function UnblockDomainFormLayer({ domain, isOpen, onClose }: Props) {
  const { error, setError, clearError } = useFormError();
  // Null means that the form is showing. A string is the built-in entry that still applies, and it
  // switches the body and the footer together, so the reason can't be submitted again from the
  // notice.
  const [stillBlockedBy, setStillBlockedBy] = useState<string | null>(null);
  const { mutateAsync } = useUnblockDomain();
  const form = useAppForm({
    defaultValues: { reason: '' },
    validators: { onSubmit: schema },
    onSubmit: async ({ value: { reason } }) => {
      clearError();
      try {
        const { stillBlockedByVendoredList } = await mutateAsync({ domain, reason });
        // The block is gone in both outcomes, so the reason is cleared before the two paths part.
        form.reset();
        // Closing here at once would hide that sign-ups from the domain are still refused, so
        // onClose waits for the button in the notice.
        if (stillBlockedByVendoredList) setStillBlockedBy(stillBlockedByVendoredList);
        else onClose();
      } catch (failure) {
        setError(errorMessage(failure, 'تعذّر رفع الحظر'));
      }
    },
  });
  return (
    <TanStackFormLayer
      form={form}
      title={`رفع الحظر عن ${isolateLtr(domain)}`}
      isOpen={isOpen}
      onClose={onClose}
      footer={
        stillBlockedBy === null ? (
          <form.FormFooter submitLabel="رفع الحظر" error={error ?? undefined} />
        ) : (
          <Button className="ms-auto min-w-28" onPress={onClose} testID="still-blocked-dismiss">
            <ButtonText>تمّ</ButtonText>
          </Button>
        )
      }
      testID="unblock-domain"
    >
      {stillBlockedBy === null ? (
        <form.AppField name="reason">
          {(field) => (
            <field.TextAreaField
              label="السبب"
              placeholder="تبيّن أنه نطاق عيادة حقيقية"
              autoFocus
              testID="unblock-domain-reason"
            />
          )}
        </form.AppField>
      ) : (
        <Text testID="still-blocked-notice" className="text-sm text-warning-800">
          {`رُفع الحظر التشغيلي، لكن «${isolateLtr(stillBlockedBy)}» ما يزال ضمن القائمة المدمجة — سيبقى التسجيل من هذا النطاق مرفوضًا.`}
        </Text>
      )}
    </TanStackFormLayer>
  );
}
