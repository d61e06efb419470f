import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { ComboBoxField } from '../../../components/forms/fieldKit/choiceFields';
import { isBlank } from '../../../components/forms/validators';
import { type ComboboxItem, isNewComboboxItem } from '../../../components/pickers/comboboxItem';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { Text } from '../../../components/Text';
import { useSystem } from '../../../library/data/liveQueries';
import { useOrganization } from '../../../library/user/organizationContext';
import { mergeClasses } from '../../../utils/mergeClasses';
import { treatmentServiceNameExpr } from '../../services/treatmentTypeNames';
import { TreatmentTeethLabel } from '../../treatments/TreatmentTeethLabel';
import { NON_OWN_TREATMENT_PAYMENT_DENIED, useTreatmentTransactionGates } from '../../treatments/transactionGates';
import { type PayableTreatment, usePayableTreatments } from '../credit/usePayableTreatments';

/** Four lines: name, refusal, teeth and note. */
const OPTION_HEIGHT = 68;

type Props = {
  patientId: string;
  /** Offered also when nothing is left to pay for it. */
  paidTreatmentId: string | null | undefined;
  readOnly: boolean;
};

/** The treatment that a payment is for. */
export function PaidTreatmentComboboxField({ patientId, paidTreatmentId, readOnly }: Props) {
  const form = useForm();
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { canAddFor } = useTreatmentTransactionGates();
  const list = usePayableTreatments({ patientProfileId: patientId, organizationId, treatmentId: paidTreatmentId });
  /** For the chosen one, until the list has it. */
  const readName = async ({ key }: ComboboxItem) => {
    const treatment = db.selectFrom('treatments').select(treatmentServiceNameExpr().as('name')).where('id', '=', key);
    return { textValue: (await treatment.executeTakeFirst())?.name ?? '' };
  };
  const isDenied = (item: ComboboxItem) => !canAddFor((item as PayableTreatment).assigned_organization_member_id);
  return (
    <ComboBoxField
      {...list}
      getTextValueWithExtraPropsForItem={readName}
      name="treatment_id"
      label="المعالجة"
      placeholder="اختر المعالجة"
      searchPlaceholder="ابحث عن معالجة..."
      clearable={false}
      readOnly={readOnly}
      isItemDisabled={isDenied}
      itemHeight={OPTION_HEIGHT}
      onChoose={(item) => {
        const { currency } = item as PayableTreatment;
        if (currency && isBlank(form.getState().values.amount)) form.change('currency', currency);
      }}
      testID="payment-treatment"
    >
      {(item, { defaultRender, ...state }) =>
        isNewComboboxItem(item) ? (
          defaultRender(item, state)
        ) : (
          <TreatmentOption treatment={item as PayableTreatment} {...state} isDenied={isDenied(item)} />
        )
      }
    </ComboBoxField>
  );
}

type OptionProps = { treatment: PayableTreatment; isSelected: boolean; isDenied: boolean };

const TreatmentOption = ({ treatment, isSelected, isDenied }: OptionProps) => (
  <View className="min-w-0 flex-1">
    <SensitiveText numberOfLines={1} className={mergeClasses('text-sm', isSelected && 'font-semibold')}>
      {treatment.treatment_type_name}
    </SensitiveText>
    {isDenied && (
      <Text numberOfLines={1} className="text-warning-700 text-xs">
        {NON_OWN_TREATMENT_PAYMENT_DENIED}
      </Text>
    )}
    <TreatmentTeethLabel
      toothIdsArray={treatment.tooth_ids_array}
      size="xs"
      bold={false}
      textClassName={isSelected ? undefined : 'text-typography-500'}
    />
    {treatment.notes && (
      <SensitiveText numberOfLines={1} className="text-typography-500 text-xs">
        {treatment.notes}
      </SensitiveText>
    )}
  </View>
);
