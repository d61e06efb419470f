/*
 * A combobox for choosing the treatment that a payment belongs to. The list hook supplies the
 * payable treatments, and choosing one passes its currency on to the form through followTreatment.
 * Treatments for which the member may not add payments stay visible but can't be picked, and the
 * option says why. A separate read supplies the name of a chosen treatment that isn't in the
 * loaded list.
 */
import { useForm } from 'react-final-form';
import { ComboBoxField } from '#/components/forms/fieldKit/choiceFields';
import type { ComboboxItem } from '#/components/pickers/comboboxItem';
import { useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { NON_OWN_TREATMENT_PAYMENT_DENIED, useTreatmentTransactionGates } from '#/records/treatments/transactionGates';
import { type PayableTreatment, usePayableTreatments } from '../credit/usePayableTreatments';
import { followTreatment } from '../followTreatment';
import { TREATMENT_OPTION_HEIGHT, TreatmentOption } from '../TreatmentOption';
import type { PaymentRecord } from './paymentRecord';

type Props = {
  patientId: string;
  /** Offered even if nothing is left to pay for it. */
  paidTreatmentId: string | null | undefined;
  readOnly: boolean;
};

/** The treatment that a payment is for. */
export function PaidTreatmentComboboxField({ patientId, paidTreatmentId, readOnly }: Props) {
  const form = useForm<PaymentRecord>();
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { canAddFor } = useTreatmentTransactionGates();
  // Passing paidTreatmentId keeps the current treatment in the list when an existing payment is
  // edited, even if that payment has settled it.
  const list = usePayableTreatments({ patientProfileId: patientId, organizationId, treatmentId: paidTreatmentId });
  /** The name of the chosen treatment while the list hasn't loaded it. */
  const readName = async ({ key }: ComboboxItem) => {
    // The read goes by id alone, without the list's conditions, so it also finds a treatment that
    // the list would leave out.
    const treatment = db
      .selectFrom('treatments')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .select(treatmentServiceNameExpr().as('name'))
      .where('treatments.id', '=', key);
    const row = await treatment.executeTakeFirst();
    // Gives undefined when the treatment isn't found, and an empty text when it has no name.
    return row && { textValue: row.name ?? '' };
  };
  // Used twice below, to disable the item and to show the refusal, so the two can't disagree. The
  // cast relies on the items coming from usePayableTreatments.
  const isDenied = (item: ComboboxItem) => !canAddFor((item as PayableTreatment).assigned_organization_member_id);
  // The list's props are spread first, so the ones written after it win if both set the same prop.
  return (
    <ComboBoxField<PaymentRecord>
      {...list}
      getTextValueWithExtraPropsForItem={readName}
      name="treatment_id"
      label="المعالجة"
      searchPlaceholder="البحث عن معالجة..."
      clearable={false}
      readOnly={readOnly}
      isItemDisabled={isDenied}
      itemHeight={TREATMENT_OPTION_HEIGHT}
      onChoose={(item) => followTreatment(form, (item as PayableTreatment).currency)}
      testID="payment-treatment"
    >
      {(item, { isSelected }) => {
        // The combobox passes items by their general type; the cast brings back the fields of the
        // payable treatment that the option displays.
        const { treatment_type_name, tooth_ids_array, notes } = item as PayableTreatment;
        return (
          <TreatmentOption
            name={treatment_type_name}
            toothIds={tooth_ids_array}
            notes={notes}
            isSelected={isSelected}
            refusal={isDenied(item) && NON_OWN_TREATMENT_PAYMENT_DENIED}
          />
        );
      }}
    </ComboBoxField>
  );
}
