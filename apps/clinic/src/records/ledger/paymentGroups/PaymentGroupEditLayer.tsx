/*
 * Shows a form for the shared date and note of a payment, with its rows listed below. The outer
 * component remembers the last payment so that the form can outlive the `group` prop while
 * closing. The form loads the rows, works out from them and the member's rights whether the date
 * is locked, and on submit sends only the changed fields to `submitPaymentEdit`. The edit event is
 * tracked once that has succeeded.
 */
import { Fragment, type ReactNode, useRef } from 'react';
import { Accordion, AccordionSection } from '#/components/Accordion';
import { changesSince } from '#/components/forms/changesSince';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { isBlank, REQUIRED_ERROR } from '#/components/forms/validators';
import { StartRail } from '#/components/StartRail';
import { useSystem } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useTracking } from '#/library/tracking/useTracking';
import { QuickPaymentDateAndNote } from '#/records/payments/quickPayment/QuickPaymentDateAndNote';
import { storedText } from '#/utils/storedText';
import type { TransactionListRow } from '../list/TransactionListRow';
import { usePaymentRows } from '../list/usePaymentRows';
import { partyOf } from '../rows/describeTransaction';
import type { PaymentGroupBlock } from '../rows/transactionListItems';
import { paymentDateLock } from './paymentDateLock';
import { formatPaymentDetailsLabel } from './paymentGroupTexts';
import { submitPaymentEdit } from './submitPaymentEdit';
import { useCanEditPayment } from './useCanEditPayment';
import { useSeesEveryRowOfPayment } from './useSeesEveryRowOfPayment';

type Props = {
  /** Null while the layer is closed. */
  group: PaymentGroupBlock | null;
  onClose: () => void;
  /** Whether the member may edit a single row. */
  isItemEditable: (row: TransactionListRow) => boolean;
  renderRow: (row: TransactionListRow) => ReactNode;
};

/** Edits the date and note of a payment of several rows. */
export function PaymentGroupEditLayer({ group, ...props }: Props) {
  // The last payment stays rendered while the layer's closing animation runs.
  const shown = useRef(group);
  // A null `group` keeps the previous payment here, while `isOpen` below turns false. Before the
  // first payment both are null and nothing renders. The key by payment id gives another payment a
  // new form, which matters because the form ignores later changes to its initial values.
  shown.current = group ?? shown.current;
  return (
    shown.current && <PaymentForm key={shown.current.id} {...props} group={shown.current} isOpen={group !== null} />
  );
}

type Values = { paid_at?: string | null; notes?: string | null };

/**
 * Applied to both the opened and the submitted values, so that they are compared in the form in
 * which notes are stored, and a difference that storing would remove doesn't count as a change.
 */
const asStored = ({ paid_at, notes }: Values): Values => ({ paid_at, notes: storedText(notes) });

const failures = {
  notStored: 'حدث خطأ أثناء حفظ الدفعة. بقي ما أدخلته كما هو',
  incomplete: 'حُفظت الدفعة، لكن تعذّر إكمال ما بعدها',
};

function PaymentForm({
  group,
  isOpen,
  onClose,
  isItemEditable,
  renderRow,
}: Props & { group: PaymentGroupBlock; isOpen: boolean }) {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const { numberFormatter } = useLocale();
  const { rows } = usePaymentRows(group.id);
  const { kind } = group;
  const isEditable = useCanEditPayment(group.createdByMemberId, kind);
  const seesEveryRow = useSeesEveryRowOfPayment(kind);
  // Undefined has two meanings here: the rows are still loading, or the date may be changed. That
  // is why the date field also checks `rows` before it becomes editable.
  const dateLock = rows && paymentDateLock({ kind, rows, isEditable, seesEveryRow, isItemEditable });

  // `opened` holds the values the form started with. If only the note differs, `paidAt` stays
  // undefined and the rows of the payment aren't touched.
  const save = async (values: Values, opened: Values) => {
    const { notes, paid_at: paidAt } = changesSince<Values>(asStored(opened), asStored(values));
    // `submitPaymentEdit` takes no null date, so an empty one is passed as undefined, which means
    // "leave as it is".
    await submitPaymentEdit(db, { paymentGroupId: group.id, notes, paidAt: paidAt ?? undefined });
    // Reached only when the transaction went through; an error thrown above skips it and goes to
    // `useSaveRecord`.
    trackEvent('transaction:payment_group_edited', { paymentGroupId: group.id, dateChanged: Boolean(paidAt) });
    return values;
  };
  const onSubmit = useSaveRecord<Values, Values>({ save, onClose, failures });

  return (
    <FormLayer
      title="تعديل الدفعة"
      about={rows && partyOf(rows)}
      testID="payment-group-form"
      nativeMinHeightShare={0.75}
      isOpen={isOpen}
      onClose={onClose}
      wrapperProps={{
        initialValues: { paid_at: group.paidAt ?? undefined, notes: group.notes ?? '' },
        // The initial values must stay: only what differs from them is saved.
        initialValuesEqual: () => true,
        // The date of a paid payment can't be cleared: that would make it unpaid.
        validate: ({ paid_at }) => (group.paidAt && isBlank(paid_at) ? { paid_at: REQUIRED_ERROR } : {}),
        onSubmit,
      }}
      footer={<Footer />}
    >
      <QuickPaymentDateAndNote
        startFresh={false}
        isDateReadOnly={!rows || dateLock !== undefined}
        dateHelperText={dateLock}
      />
      {rows && (
        <Accordion className="-mx-4">
          <AccordionSection
            value="items"
            className="border-b-0"
            title={formatPaymentDetailsLabel(rows.length, numberFormatter.format)}
          >
            <StartRail className="-mx-4" railClassName="start-6 rounded-full bg-outline-300">
              {rows.map((row) => (
                <Fragment key={row.id}>{renderRow(row)}</Fragment>
              ))}
            </StartRail>
          </AccordionSection>
        </Accordion>
      )}
    </FormLayer>
  );
}
