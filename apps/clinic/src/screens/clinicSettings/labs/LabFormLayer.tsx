/*
 * Wraps the lab form in a layer and saves what was typed, either as a new lab or as changes to an
 * existing one. Initial values are derived from `editing`, and on submit the typed values are
 * reduced to the differences before they are written. The submit handler answers with an error
 * object to keep the layer open, or closes it and reports the id.
 */
import { useMemo, useRef } from 'react';
import type { TextInput } from 'react-native';
import { changesSince } from '#/components/forms/changesSince';
import { FORM_ERROR, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSystem } from '#/library/data/liveQueries';
import type { Complete } from '#/library/data/storedColumns';
import { explainFailure } from '#/library/explainFailure';
import { useHomeCountry } from '#/library/locale/clinicCurrencies';
import { createLogger } from '#/library/logging/createLogger';
import { useOrganization } from '#/library/user/organizationContext';
import { AddOrEditLabForm } from '#/records/labs/lab/AddOrEditLabForm';
import { saveLab } from '#/records/labs/lab/saveLab';
import type { LabValues } from '#/records/labs/lab/submitAddOrEditLab';

const logger = createLogger('LabDetail');

type Props = {
  /** Null to add a lab. */
  editing: (Complete<LabValues> & { id: string }) | null;
  isOpen: boolean;
  onClose: () => void;
  onSaved?: (labId: string) => void;
};

/** The form that adds or edits a lab. */
export function LabFormLayer({ editing, isOpen, onClose, onSaved }: Props) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const defaultCountry = useHomeCountry();
  const nameField = useRef<TextInput>(null);
  // An empty or absent list of numbers becomes `['']`, so the form starts with one blank phone
  // field; `['0911']` is kept as it is. When adding, the other fields are undefined.
  const initialValues = useMemo((): Complete<LabValues> => {
    const { name, phone_numbers, email, address, notes } = editing ?? {};
    return { name, phone_numbers: phone_numbers?.length ? phone_numbers : [''], email, address, notes };
  }, [editing]);

  const save = async (typed: FormValues) => {
    // A new lab is compared with an empty object, so its prefilled values are not mistaken for
    // stored ones.
    const values = changesSince<LabValues>(editing ? initialValues : {}, typed);
    let labId: string | null;
    try {
      // The numbers as they were when this render's lab was read, handed over beside the changes.
      const openedNumbers = editing?.phone_numbers;
      labId = await saveLab(db, { values, labId: editing?.id, openedNumbers, organizationId, defaultCountry });
    } catch (error) {
      logger.error(editing ? 'Failed to save lab' : 'Failed to add lab', error);
      // Returned rather than thrown, so the form shows the message and keeps the typed text.
      return { [FORM_ERROR]: explainFailure(error, 'تعذّر حفظ المخبر') };
    }
    // No id without an exception means that the name is taken, so the error goes to the name field
    // and the layer stays open.
    if (!labId) return { name: `يوجد مخبر بنفس الاسم "${typed.name.trim()}" بالفعل` };
    onClose();
    onSaved?.(labId);
    return undefined;
  };
  // `initialValuesEqual` always answers true, so a lab object refreshed by the live query while
  // the form is open does not reset the fields.
  return (
    <FormLayer
      title={editing ? 'تعديل بيانات المخبر' : 'إضافة مخبر'}
      isOpen={isOpen}
      onClose={onClose}
      isBottomAnchorAllowed={false}
      useScrollView={false}
      initialFocusRef={nameField}
      testID="lab-form"
      wrapperProps={{ initialValues, initialValuesEqual: () => true, onSubmit: save }}
    >
      <AddOrEditLabForm initialFocusRef={nameField} isEditMode={editing !== null} />
    </FormLayer>
  );
}
