/*
 * Opens the discount form for the chosen treatments and saves what was entered. The treatments
 * become the form's initial values; on saving, the amounts are read into numbers and handed to
 * `submitDiscount`, whose result decides what is tracked and whether a toast appears. Closing
 * after a save also calls `onApplied`, whereas the layer's own `onClose` just closes it.
 */
import { useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { isBlank } from '#/components/forms/validators';
import type { FocusRef } from '#/components/layers/Modal.types';
import { showToast } from '#/components/toast';
import { useIsTouch } from '#/components/viewport';
import { useSystem } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { usePatientName } from '#/records/patients/usePatientName';
import {
  type DiscountFormValues,
  discountOf,
  discountValuesOf,
  validateDiscount,
} from '#/records/treatments/discount/discountValues';
import { submitDiscount } from '#/records/treatments/discount/submitDiscount';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import { useCanEditTreatmentFinancials } from '#/records/treatments/treatmentAbilities';
import { readAmount } from '#/utils/evaluateExpression';
import { DiscountFormContent } from './DiscountFormContent';

type Props = {
  patientId: string;
  /** Their prices are in one currency. */
  treatments: readonly PatientTreatmentRow[];
  isOpen: boolean;
  onClose: () => void;
  onApplied: () => void;
  finalFocusRef: FocusRef;
};

/** Lowers the prices of several treatments. */
export function DiscountFormLayer({ patientId, treatments, onApplied, ...layer }: Props) {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const canEditFinancials = useCanEditTreatmentFinancials();
  // Taken from the first treatment with a price other than null or 0, as one without a price may
  // not tell the currency. It stays empty if there is none.
  const currency = treatments.find(({ amount }) => amount)?.currency ?? '';
  // Memoized so that the form gets new initial values when the treatments change, not on each
  // render, which could discard what was typed.
  const initialValues = useMemo(
    () => discountValuesOf(treatments.map(({ id, treatment_type_name: name, amount }) => ({ id, name, amount }))),
    [treatments],
  );
  const rows = useMemo(() => new Map(treatments.map((row) => [row.id, row])), [treatments]);

  const save = async (values: DiscountFormValues) => {
    // Amounts are still what was typed, possibly an expression. One that can't be read falls back
    // to the old price, which leaves that treatment without a discount.
    const discounted = values.treatments.map((treatment) => ({
      ...treatment,
      amountAfter: readAmount(treatment.amountAfter) ?? treatment.amountBefore,
    }));
    // A percentage is passed on just when the type is a ratio and its field is filled in;
    // otherwise `percent` is undefined and the amounts stand alone.
    const isRatio = values.discountType === 'ratio' && !isBlank(values.discountValue);
    const lowered = await submitDiscount(db, {
      treatments: discounted,
      currency,
      percent: isRatio ? discountOf(values) : undefined,
      canEditFinancials,
    });
    for (const { id } of lowered) trackEvent('treatment:updated', { treatmentId: id });
    // Saving without a discount lowers nothing. It still succeeds and closes the form, but must
    // not claim that a discount was applied.
    if (lowered.length > 0) showToast({ id: 'discount-applied', text: 'طُبّق الخصم', tone: 'success' });
    return values;
  };
  // This `onClose` replaces the layer's for a save, so that cancelling doesn't count as applied.
  const submit = useSaveRecord({
    save,
    onClose: () => {
      layer.onClose();
      onApplied();
    },
    failures: { notStored: 'لم يُطبَّق الخصم', incomplete: 'طُبّق الخصم، لكن تعذّر إكمال ما بعده' },
  });
  // Focused on opening, except on touch devices, where no field is given to focus.
  const firstField = useRef<TextInput>(null);
  return (
    <FormLayer
      {...layer}
      title="تطبيق خصم"
      about={usePatientName(patientId)}
      size="lg"
      testID="discount-form"
      initialFocusRef={useIsTouch() ? undefined : firstField}
      wrapperProps={{
        initialValues,
        validate: (values) => validateDiscount(values as DiscountFormValues),
        onSubmit: submit,
      }}
      footer={<Footer />}
    >
      <DiscountFormContent currency={currency} rows={rows} initialFocusRef={firstField} />
    </FormLayer>
  );
}
