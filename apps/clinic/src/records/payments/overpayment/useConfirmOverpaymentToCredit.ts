/*
 * Builds the question that is asked before overpayments become credit, and wraps the alert in a
 * promise. The text depends on how many treatments would be converted and how many are left out.
 * The hook does no conversion itself: it runs the caller's onConfirm when the user agrees.
 */
import { useCallback } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import type { AlertButton } from '#/device/alert';
import { CONVERT_OVERPAYMENT_LABEL } from './overpaymentAbilities';

export const OVERPAID_TITLE = 'مبلغ مدفوع زيادة';

export const overpaymentExcludedNote = (count: number) =>
  count === 1
    ? 'لن تُحوَّل الزيادة في معالجة واحدة أخرى، لأنك لا تملك صلاحية تعديل دفعاتها.'
    : `لن تُحوَّل الزيادة في معالجات أخرى عددها ${count}، لأنك لا تملك صلاحية تعديل دفعاتها.`;

type Question = {
  /** Named when only one treatment is converted. */
  treatmentLabel?: string;
  treatmentCount?: number;
  /** How many overpaid treatments are not converted, because the member lacks the right. */
  excludedCount?: number;
  onConfirm: () => void;
};

/**
 * A count above 1 selects the plural text, which names no treatment; otherwise treatmentLabel is
 * put into the text, so a caller with one treatment must pass it. With 3 converted and 1 excluded,
 * the plural text is followed by a blank line and the note.
 */
export const overpaymentMessage = ({
  treatmentLabel,
  treatmentCount = 1,
  excludedCount = 0,
}: Omit<Question, 'onConfirm'>) => {
  const message =
    treatmentCount > 1
      ? `دُفع أكثر من قيمتها في ${treatmentCount} معالجات. يحدث هذا عادةً عندما تُخفَّض قيمة المعالجة بعدما سُجّلت دفعات لها. يمكنك تحويل الزيادة في كل منها إلى رصيد للمريض يُستخدم في معالجاته القادمة، أو تعديل قيم المعالجات إن كانت القيم هي الخطأ.`
      : `دُفع لمعالجة "${treatmentLabel}" أكثر من قيمتها. يحدث هذا عادةً عندما تُخفَّض قيمة المعالجة بعدما سجّلت دفعات لهذه المعالجة. يمكنك تحويل الزيادة إلى رصيد للمريض يُستخدم في معالجاته القادمة، أو تعديل قيمة المعالجة إن كانت القيمة هي الخطأ.`;
  return excludedCount > 0 ? `${message}\n\n${overpaymentExcludedNote(excludedCount)}` : message;
};

/** Asks before overpayments become the patient's credit. The promise resolves once the question is answered. */
export const useConfirmOverpaymentToCredit = () => {
  const alert = useAlert();
  return useCallback(
    ({ onConfirm, ...question }: Question) =>
      new Promise<void>((resolve) => {
        // The promise resolves before onConfirm runs, so whoever awaits it learns that the
        // question was answered, not that the conversion is done.
        const confirm = () => {
          resolve();
          onConfirm();
        };
        const buttons: AlertButton[] = [
          { text: 'إلغاء', style: 'cancel', onPress: () => resolve() },
          { text: CONVERT_OVERPAYMENT_LABEL, style: 'default', onPress: confirm },
        ];
        // Closing the alert without a button must resolve too, or the caller would wait forever.
        // Resolving a second time has no effect.
        alert(OVERPAID_TITLE, overpaymentMessage(question), buttons, { onDismiss: resolve });
      }),
    [alert],
  );
};
