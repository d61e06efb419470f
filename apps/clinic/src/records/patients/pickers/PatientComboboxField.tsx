/*
 * Renders the form field that searches a clinic's patients and can add a new one. The typed text
 * serves twice: it filters the list, and patientFromSearch turns it into initial values for the
 * new patient's form. A file number that somebody already has is kept out of that form. Once the
 * form returns a patient, that patient becomes the field's choice.
 */
import { ComboBoxField, type ComboBoxFieldProps } from '#/components/forms/fieldKit/choiceFields';
import { type ComboboxNewItem, newItemText } from '#/components/pickers/comboboxItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import type { AppLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { getFullName } from '#/utils/getFullName';
import { useArchivedWithNumber } from '../archive/useArchivedWithNumber';
import { FillOutPatientFormModal, fillOutPatientForm } from '../form/fillOutPatientForm';
import { patientFromSearch } from '../form/patientFromSearch';
import { ChosenOfPatient } from '../namesakes/ChosenOfPatient';
import type { PatientComboboxOptions } from './createPatientComboboxWhere';
import { usePatientCombobox } from './usePatientCombobox';

const ADD_NEW = 'إضافة مريض جديد';
const textOf = newItemText(ADD_NEW);

type Props<Values> = PatientComboboxOptions &
  Pick<
    ComboBoxFieldProps<Values>,
    'ref' | 'name' | 'validate' | 'isValidatable' | 'readOnly' | 'clearable' | 'onChoose' | 'testID'
  > & {
    /** The surrounding form's logger, for failures to add a patient. */
    logger: AppLogger;
  };

/** Picks one of the clinic's patients, or adds one who is missing. */
export function PatientComboboxField<Values>({
  organizationId,
  keepPatientId,
  clearable = false,
  logger,
  ...field
}: Props<Values>) {
  const list = usePatientCombobox({ organizationId, keepPatientId });
  const canAdd = useCan({ on: 'patients', action: 'add' }).ok;
  // Blanks alone count as nothing typed.
  const typed = list.inputValue.trim();
  const typedPatient = patientFromSearch(typed);
  // The list leaves archived patients out, so whoever of them has the number must be looked up
  // separately.
  const isArchivedNumber = useArchivedWithNumber(typed).length > 0;
  // The number stays whose it is.
  const isNumberTaken = Boolean(typedPatient.org_local_id) && (isArchivedNumber || !list.isNumberFree);

  // If the form returns no patient, the choice stays as it was. A failure is logged and goes no
  // further.
  const add: ComboboxNewItem['onPress'] = async ({ selectItem }) => {
    try {
      const patient = await fillOutPatientForm({ initialValues: isNumberTaken ? undefined : typedPatient });
      if (patient) selectItem({ key: patient.id, textValue: getFullName(patient) });
    } catch (error) {
      logger.error('Failed to fill out patient form', error);
    }
  };

  // The order of the props matters: those of the list override the field's of the same name, and
  // the ones written out after them override both.
  return (
    <>
      <ComboBoxField<Values>
        {...field}
        {...list}
        label="المريض"
        placeholder="ابحث عن المريض"
        clearable={clearable}
        textComponent={SensitiveText}
        newItem={
          canAdd
            ? {
                // A free number such as 57 appears in the label. A number that is taken gives the
                // plain label, and any other text goes through textOf.
                textValue: () => {
                  if (isNumberTaken) return ADD_NEW;
                  return typed && !typedPatient.first_name ? `${ADD_NEW} برقم "${typed}"` : textOf(typed);
                },
                onPress: add,
              }
            : undefined
        }
        renderChosen={({ key, textValue }) => <ChosenOfPatient patientId={key} text={textValue} />}
      />
      <FillOutPatientFormModal />
    </>
  );
}
