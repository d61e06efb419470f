/*
 * Lets the user search for the paying patient and, with permission to add patients, create one
 * from the text already typed. That text is split into names that prefill a patient form, and the
 * patient it returns is selected in the field. Choosing a patient also resets a value of the
 * payment form, so the field has to be rendered inside one.
 */
import type { Ref } from 'react';
import { useForm } from 'react-final-form';
import { ComboBoxField } from '../../../components/forms/fieldKit/choiceFields';
import { type ComboboxNewItem, newItemText } from '../../../components/pickers/comboboxItem';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { createLogger } from '../../../library/logging/createLogger';
import { useCan } from '../../../library/permissions/useCan';
import { getFullName } from '../../../utils/getFullName';
import { FillOutPatientFormModal, fillOutPatientForm } from '../../patients/form/fillOutPatientForm';
import { usePatientCombobox } from '../../patients/pickers/usePatientCombobox';

const logger = createLogger('QuickPaymentLayer');
const textOf = newItemText('إضافة مريض جديد');

type Props = { organizationId: string; ref: Ref<{ focus: () => void }> };

/** Who pays. A patient who is missing is added on the spot. */
export function PatientPickerField({ organizationId, ref }: Props) {
  const form = useForm();
  const list = usePatientCombobox({ organizationId });
  const canAdd = useCan({ on: 'patients', action: 'add' }).ok;
  const typed = list.inputValue.trim();

  const add: ComboboxNewItem['onPress'] = async ({ selectItem }) => {
    // The first word becomes the first name and the rest the last name: "A B C" gives "A" and "B
    // C". Blank text splits into one empty string, so both names are passed as null.
    const [first, ...rest] = typed.split(/\s+/);
    try {
      const patient = await fillOutPatientForm({
        initialValues: { first_name: first || null, last_name: rest.join(' ') || null },
      });
      // If the form returns no patient, the selection stays as it was.
      if (patient) selectItem({ key: patient.id, textValue: getFullName(patient) });
    } catch (error) {
      logger.error('Failed to fill out patient form', error);
    }
  };

  return (
    <>
      <ComboBoxField
        {...list}
        ref={ref}
        name="patient_profile_id"
        label="المريض"
        placeholder="ابحث عن المريض"
        clearable={false}
        textComponent={SensitiveText}
        // What was to become one patient's credit is no decision about another's.
        onChoose={() => form.change('addExcessToBalance', false)}
        newItem={canAdd ? { textValue: () => textOf(typed), onPress: add } : undefined}
        testID="quick-payment-patient"
      />
      <FillOutPatientFormModal />
    </>
  );
}
