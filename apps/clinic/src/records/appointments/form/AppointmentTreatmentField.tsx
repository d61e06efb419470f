/*
 * Lets the user pick one of the patient's treatments, or add one without leaving the form. The
 * list follows the form's patient, and without a patient the field is read-only. Adding opens the
 * treatment form, waits for its result and selects the new treatment by its id. The modal for that
 * is rendered beside the field.
 */
import type { Ref } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { ComboBoxField } from '#/components/forms/fieldKit/choiceFields';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import {
  type ComboboxItem,
  type ComboboxNewItem,
  isNewComboboxItem,
  newItemText,
} from '#/components/pickers/comboboxItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { useCan } from '#/library/permissions/useCan';
import { getTreatmentTypeAccentColor } from '#/records/services/treatmentTypeHexColor';
import { FillOutTreatmentFormModal, fillOutTreatmentForm } from '#/records/treatments/form/fillOutTreatmentForm';
import { type TreatmentItem, useTreatmentsList } from '#/records/treatments/pickers/useTreatmentsList';
import { TreatmentTeeth } from '#/records/treatments/TreatmentTeeth';
import { ADD_TREATMENTS } from '#/records/treatments/treatmentAbilities';
import type { AppointmentFormValues } from './appointmentValues';
import { logger } from './logger';
import { TREATMENT_ITEM_HEIGHT, TreatmentComboboxItem } from './TreatmentComboboxItem';

const textOf = newItemText('إضافة معالجة جديدة');

/** What the patient comes for. A treatment that is missing is added on the spot. */
export function AppointmentTreatmentField({ ref, readOnly }: { ref?: Ref<{ focus: () => void }>; readOnly: boolean }) {
  // Used to read the doctor at the moment of the press, without rendering again at each change of
  // the doctor.
  const form = useForm<AppointmentFormValues>();
  const patientId = useFormValue<string>('patient_profile_id');
  const list = useTreatmentsList(patientId);
  const canAdd = useCan(ADD_TREATMENTS).ok;

  // The new treatment starts with the appointment's doctor, if one is chosen; otherwise no initial
  // values are passed. The choice changes only when a treatment comes back, so a result without
  // one leaves the field as it was.
  const add: ComboboxNewItem['onPress'] = async ({ selectItem }) => {
    if (!patientId) return;
    try {
      const doctorId = form.getState().values.assigned_organization_member_id;
      const initialValues = doctorId ? { assigned_organization_member_id: doctorId } : undefined;
      const added = await fillOutTreatmentForm({ patientId, initialValues });
      // The id alone is enough for selecting, as the items are identified by `key`.
      if (added) selectItem({ key: added.id });
    } catch (error) {
      // A failure is only logged: the appointment's form stays open with its values, and the user
      // can try again.
      logger.error('Failed to fill out treatment form', error);
    }
  };

  // The entry for adding exists only for members who may add treatments. It keeps the combobox's
  // default look, while treatments are drawn by `TreatmentComboboxItem`, which also gets the
  // search term.
  return (
    <>
      <ComboBoxField<AppointmentFormValues>
        {...list}
        ref={ref}
        name="treatment_id"
        label="المعالجة"
        isOptional
        placeholder={patientId ? undefined : 'بعد اختيار المريض'}
        searchPlaceholder="البحث عن معالجة..."
        isValidatable={false}
        readOnly={readOnly || !patientId}
        itemHeight={TREATMENT_ITEM_HEIGHT}
        newItem={canAdd ? { textValue: () => textOf(), onPress: add } : undefined}
        renderChosen={(item) => <ChosenTreatment treatment={item as ComboboxItem & TreatmentItem} />}
        testID="appointment-treatment"
      >
        {(item, { defaultRender, ...state }) =>
          isNewComboboxItem(item) ? (
            defaultRender(item, state)
          ) : (
            <TreatmentComboboxItem
              treatment={item as ComboboxItem & TreatmentItem}
              searchTerm={list.inputValue}
              isSelected={state.isSelected}
            />
          )
        }
      </ComboBoxField>
      <FillOutTreatmentFormModal />
    </>
  );
}

/**
 * The name is cut to one line and may shrink, which leaves room for the teeth behind it. Dots
 * stand in while a treatment has no text.
 */
const ChosenTreatment = ({ treatment }: { treatment: ComboboxItem & TreatmentItem }) => (
  <View className="min-w-0 flex-1 flex-row items-center gap-2">
    <View
      className="size-2.5 rounded-full"
      style={{ backgroundColor: getTreatmentTypeAccentColor(treatment.treatment_type_id, useGetAccessibleColors()) }}
    />
    <SensitiveText numberOfLines={1} className="shrink">
      {treatment.textValue || '...'}
    </SensitiveText>
    <TreatmentTeeth toothIdsArray={treatment.tooth_ids} />
  </View>
);
