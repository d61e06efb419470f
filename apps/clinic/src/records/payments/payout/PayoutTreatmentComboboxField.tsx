/*
 * Offers the treatments that a member can be paid for, as a searchable field bound to
 * `treatment_id` in the payout form. The list comes page by page from a query for the member and
 * the currency. A chosen treatment that isn't loaded yet is read by its id instead. Both ways
 * build the label with the same function, so a treatment reads the same in the list and as the
 * chosen value.
 */
import { ComboBoxField } from '#/components/forms/fieldKit/choiceFields';
import { required } from '#/components/forms/validators';
import type { ComboboxItem } from '#/components/pickers/comboboxItem';
import { useSystem } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { ChosenOfPatient } from '#/records/patients/namesakes/ChosenOfPatient';
import { useNamesakes } from '#/records/patients/namesakes/useNamesakes';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { getFullName } from '#/utils/getFullName';
import type { PaymentRecord } from '../payment/paymentRecord';
import { TREATMENT_OPTION_HEIGHT, TreatmentOption } from '../TreatmentOption';
import { createBuildTransactionsPaidToMemberQuery } from './createBuildTransactionsPaidToMemberQuery';

type Props = {
  memberId: string;
  /** The payout's currency. Only treatments in this currency are offered. */
  currency: string;
  /** Offered even if nothing is left to pay for it. */
  paidTreatmentId: string | null | undefined;
  isRequired: boolean;
};

type Row = { treatment_type_name: string | null } & Record<`patient_${'first' | 'last'}_name`, string | null>;
/**
 * Joins service and patient with a dot. Empty parts are dropped first, so a treatment without a
 * service name shows the patient alone, with no stray separator.
 */
const described = (row: Row) => {
  const patient = getFullName({ first_name: row.patient_first_name, last_name: row.patient_last_name });
  return { textValue: [row.treatment_type_name, patient].filter(Boolean).join(' · ') };
};

/** The treatment for which a member is paid. */
export function PayoutTreatmentComboboxField({ memberId, currency, paidTreatmentId = null, isRequired }: Props) {
  const { db } = useSystem();
  // The key repeats each argument of the query, so another member, currency or paid treatment gets
  // its own list. The default of null for `paidTreatmentId` makes undefined and null share one
  // key.
  const list = useDatabaseList({
    name: 'payout-form:treatments-combobox',
    key: ['treatments', memberId, currency, paidTreatmentId],
    skipCount: true,
    buildQuery: createBuildTransactionsPaidToMemberQuery(memberId, currency, paidTreatmentId),
    getTextValueWithExtraPropsForItem: described,
  });
  const namesakeOf = useNamesakes(list.items.map(({ patient_profile_id }) => patient_profile_id));
  /** The name of the chosen treatment while the list hasn't loaded it. */
  const readName = async ({ key }: ComboboxItem) => {
    // Filters by id alone, not by member or currency, so the name doesn't depend on what the list
    // offers.
    const treatment = db
      .selectFrom('treatments')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .select([
        'treatments.patient_profile_id',
        treatmentServiceNameExpr().as('treatment_type_name'),
        'patient_profiles.first_name as patient_first_name',
        'patient_profiles.last_name as patient_last_name',
      ])
      .where('treatments.id', '=', key);
    const row = await treatment.executeTakeFirst();
    // Undefined if the treatment isn't found. The patient's id goes along because `renderChosen`
    // needs it.
    return row && { ...described(row), patient_profile_id: row.patient_profile_id };
  };
  type Treatment = (typeof list.items)[number];
  // `list` is spread first so that `readName` replaces its `getTextValueWithExtraPropsForItem`; in
  // the other order the field would get `described`, which expects a full row and not just a key.
  return (
    <ComboBoxField<PaymentRecord>
      {...list}
      getTextValueWithExtraPropsForItem={readName}
      name="treatment_id"
      label="المعالجة"
      isOptional={!isRequired}
      searchPlaceholder="البحث عن معالجة..."
      clearable={false}
      validate={isRequired ? required : undefined}
      itemHeight={TREATMENT_OPTION_HEIGHT}
      renderChosen={(item) => (
        <ChosenOfPatient patientId={(item as Treatment).patient_profile_id} text={item.textValue} />
      )}
      testID="payout-treatment"
    >
      {(item, { isSelected }) => {
        // The cast restores the row type of the list, which the field's generic item type doesn't
        // carry.
        const { textValue, tooth_ids_array, notes, patient_profile_id } = item as Treatment;
        return (
          <TreatmentOption
            name={textValue}
            toothIds={tooth_ids_array}
            notes={notes}
            isSelected={isSelected}
            namesake={namesakeOf(patient_profile_id)}
          />
        );
      }}
    </ComboBoxField>
  );
}
