/*
 * Keeps the transaction chosen for editing and renders the one form that fits its kind. `edit`
 * stores the row and opens the layer; `transactionEditorOf` then picks between the expense, payout
 * and payment forms, each loaded on demand. Open state, closing and deletion are shared by the
 * three, so only one of them shows at a time.
 */
import { type ReactNode, Suspense, useCallback, useState } from 'react';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import type { TransactionListRow } from '../list/TransactionListRow';
import { payeeNameOf } from '../rows/describeTransaction';
import { useDeleteMoney } from '../rows/useDeleteMoney';
import { useTransactionRowGates } from '../rows/useTransactionRowGates';
import { transactionEditorOf } from './transactionEditorOf';

/**
 * The forms are named exports, while a lazy component needs a default one, so each import is
 * wrapped.
 */
const ExpenseLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/expense/ExpenseLayer')).ExpenseLayer,
}));
const MemberTransactionLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/payout/MemberTransactionLayer')).MemberTransactionLayer,
}));
const PatientPaymentEditLayer = lazyPart(async () => ({
  default: (await import('./PatientPaymentEditLayer')).PatientPaymentEditLayer,
}));

type Options = {
  /** What the whole page is about. */
  known?: 'patient' | 'treatment';
  /** Called after a stored expense was changed. */
  onExpenseCorrected?: (transactionId: string) => void;
};

/**
 * Ask this before `edit`: for a row without an editor, none of the forms is rendered.
 */
const canEdit = (row: TransactionListRow) => transactionEditorOf(row) !== null;

/**
 * Opens the form in which a transaction is edited. Render `layers` once, beside the list.
 *
 *     const { edit, canEdit, layers } = useTransactionEditor({});
 */
export const useTransactionEditor = ({
  known,
  onExpenseCorrected,
}: Options): { edit: (row: TransactionListRow) => void; canEdit: typeof canEdit; layers: ReactNode } => {
  // Reaches only the expense form, and only if `known` says what the page is about.
  const patientId = usePatientId();
  const { isOpen, open, close, isWanted } = useLazyLayer();
  // Not cleared on closing, so the form keeps its row while `isOpen` is already false.
  const [row, setRow] = useState<TransactionListRow>();
  const edit = useCallback(
    (chosen: TransactionListRow) => {
      setRow(chosen);
      open();
    },
    [open],
  );
  const gates = useTransactionRowGates();
  const { deleteRow } = useDeleteMoney();
  // Without permission there is no callback at all. Otherwise `close` goes along to `deleteRow`,
  // since the form shows the row being deleted.
  const onDelete = row && gates.canDelete(row) ? () => void deleteRow(row, close) : undefined;
  const editor = row && transactionEditorOf(row);
  const isTreatmentGiven = known === 'treatment';
  // Nothing is rendered before the first `edit`. The key on each form is the row's id: another row
  // starts with fresh fields and does not inherit what was typed for the one before.
  const layers = isWanted && row && (
    <Suspense fallback={null}>
      {editor === 'expense' && (
        <ExpenseLayer
          key={row.id}
          expense={row}
          patientId={known && patientId}
          treatmentId={isTreatmentGiven ? row.treatment_id : null}
          isOpen={isOpen}
          onClose={close}
          onDelete={onDelete}
          onCorrected={onExpenseCorrected}
        />
      )}
      {editor === 'payout' && (
        <MemberTransactionLayer
          key={row.id}
          payout={row}
          memberId={row.payee_organization_association_id ?? ''}
          memberName={payeeNameOf(row)}
          isOpen={isOpen}
          onClose={close}
          onDelete={onDelete}
        />
      )}
      {editor === 'payment' && (
        <PatientPaymentEditLayer
          key={row.id}
          payment={row}
          isTreatmentGiven={isTreatmentGiven}
          isOpen={isOpen}
          onClose={close}
          onDelete={onDelete}
        />
      )}
    </Suspense>
  );
  return { edit, canEdit, layers };
};
