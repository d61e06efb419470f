import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { PaymentRow } from '../payment/paymentRecord';
import { useTransactionPaidToMemberRecordFormContent } from './useTransactionPaidToMemberRecordFormContent';

type Props = {
  memberId: string;
  memberName?: string;
  /** The payout to correct; none for a new one. */
  payout?: PaymentRow;
  /** The treatment of a new payout; the patient hasn't paid for it yet. */
  treatment?: { id: string; currency: string };
  isOpen: boolean;
  onClose: () => void;
  onDelete?: () => void;
};

/** Records what the clinic pays a member for one treatment, or corrects it. */
export function MemberTransactionLayer({ memberId, memberName, payout, treatment, isOpen, onClose, onDelete }: Props) {
  const amountField = useRef<TextInput>(null);
  const { formContent, wrapperProps } = useTransactionPaidToMemberRecordFormContent({
    recordToEdit: payout ?? null,
    memberId,
    close: onClose,
    initialFocusRef: amountField,
    treatment,
  });
  return (
    <FormLayer
      title={payout ? 'تعديل الدفعة' : 'تسجيل سلفة'}
      about={memberName}
      testID="payout-form"
      isOpen={isOpen}
      onClose={onClose}
      initialFocusRef={amountField}
      wrapperProps={wrapperProps}
      footer={<Footer onDelete={onDelete} />}
    >
      {formContent}
    </FormLayer>
  );
}
