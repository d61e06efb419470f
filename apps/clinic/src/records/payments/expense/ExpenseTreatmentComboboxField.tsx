/*
 * Lets the user pick the treatment that an expense belongs to, from one patient's treatments or
 * from those of all patients. Choosing one also reads its currency from the database and passes it
 * to the form. Treatments that the member may not add expenses to stay in the list, but are
 * disabled and say why.
 */
import { useForm } from 'react-final-form';
import { ComboBoxField } from '#/components/forms/fieldKit/choiceFields';
import { required } from '#/components/forms/validators';
import type { ComboboxItem } from '#/components/pickers/comboboxItem';
import { useSystem } from '#/library/data/liveQueries';
import { ChosenOfPatient } from '#/records/patients/namesakes/ChosenOfPatient';
import { useNamesakes } from '#/records/patients/namesakes/useNamesakes';
import { NON_OWN_TREATMENT_EXPENSE_DENIED, useTreatmentTransactionGates } from '#/records/treatments/transactionGates';
import { followTreatment } from '../followTreatment';
import { TREATMENT_OPTION_HEIGHT, TreatmentOption } from '../TreatmentOption';
import type { ExpenseRecord } from './expenseRecord';
import { readTreatmentCurrency } from './readTreatmentCurrency';
import { type GlobalTreatment, useGlobalTreatmentsList } from './useGlobalTreatmentsList';

type Props = {
  /** Only treatments of this patient. */
  patientId: string | undefined;
  /** Offered even if its patient was archived. */
  keptTreatmentId: string | null | undefined;
  /**
   * Also decides whether the choice can be cleared, so a required treatment can be replaced but
   * not removed.
   */
  isRequired: boolean;
  readOnly: boolean;
};

/** The treatment that an expense was made for. The expense takes over the treatment's currency. */
export function ExpenseTreatmentComboboxField({ patientId, keptTreatmentId, isRequired, readOnly }: Props) {
  const form = useForm<ExpenseRecord>();
  const { db } = useSystem();
  const { canAddFor } = useTreatmentTransactionGates();
  const list = useGlobalTreatmentsList({ patientProfileId: patientId, keepTreatmentId: keptTreatmentId });
  // Within one patient's treatments names can't be confused, so no namesakes are looked up.
  const namesakeOf = useNamesakes(patientId ? [] : list.items.map((treatment) => treatment.patient_profile_id));
  // The right depends on the member whom the treatment is assigned to, so it is checked for each
  // item.
  const isDenied = (item: ComboboxItem) => !canAddFor((item as GlobalTreatment).assigned_organization_member_id);
  // Clearing the field passes null, and the currency is then looked up without a treatment. If the
  // form kept the old currency after a choice, the expense form's validation would refuse the
  // mismatch.
  const takeCurrency = async (item: ComboboxItem | null) =>
    followTreatment(form, await readTreatmentCurrency(db, item?.key));
  return (
    <ComboBoxField<ExpenseRecord>
      {...list}
      name="treatment_id"
      label="المعالجة"
      isOptional={!isRequired}
      validate={isRequired ? required : undefined}
      searchPlaceholder="البحث عن معالجة..."
      clearable={!isRequired}
      readOnly={readOnly}
      isItemDisabled={isDenied}
      itemHeight={TREATMENT_OPTION_HEIGHT}
      onChoose={takeCurrency}
      renderChosen={(item) => (
        <ChosenOfPatient
          patientId={patientId ? null : (item as GlobalTreatment).patient_profile_id}
          text={item.textValue}
        />
      )}
      testID="expense-treatment"
    >
      {(item, { isSelected }) => {
        // The combobox hands back its general item type; the cast holds because the items come
        // from the treatments list above.
        const { textValue, tooth_ids, notes, patient_profile_id } = item as GlobalTreatment;
        return (
          <TreatmentOption
            name={textValue}
            toothIds={tooth_ids}
            notes={notes}
            isSelected={isSelected}
            namesake={namesakeOf(patient_profile_id)}
            refusal={isDenied(item) && NON_OWN_TREATMENT_EXPENSE_DENIED}
          />
        );
      }}
    </ComboBoxField>
  );
}
