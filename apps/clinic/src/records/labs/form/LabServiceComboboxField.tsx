/*
 * Lets the user search for a lab service or add a new one, and reports the full service to the
 * parent, which fills in the fields that depend on it. The field itself stores only the ID, as
 * `lab_service_id`. Its list, search text and reloading come from `useLabServices`; a service
 * added through the modal rendered beside the field goes through `addToList`, which is also given
 * `reload`.
 */
import type { Ref } from 'react';
import { useForm } from 'react-final-form';
import { ComboBoxField } from '#/components/forms/fieldKit/choiceFields';
import { isBlank } from '#/components/forms/validators';
import { addToList } from '#/components/pickers/addToList';
import { newItemText } from '#/components/pickers/comboboxItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useCan } from '#/library/permissions/useCan';
import { useNoLabsText } from '../lab/useNoLabsText';
import { FillOutLabServiceFormModal, fillOutLabServiceForm } from '../services/fillOutLabServiceForm';
import { LabServiceComboboxItem } from '../services/LabServiceComboboxItem';
import type { LabServiceItem } from '../services/labServiceItem';
import { useLabServices } from '../services/useLabServices';
import type { LabWorkRecord } from './labWorkRecord';

const textOf = newItemText('إضافة خدمة مخبرية');

type Props = {
  ref?: Ref<{ focus: () => void }>;
  /** The stored service: it is offered even if it was archived since. */
  keepLabServiceId: string | null;
  /**
   * Gets the whole item, not just its ID, and is not called when the choice is empty.
   */
  onChoose: (service: LabServiceItem) => void;
};

/**
 * Shown only if the record has no lab either; a record with a lab passes without a service.
 */
const SERVICE_REQUIRED_ERROR = 'يجب اختيار الخدمة المخبرية';

/** Picks a lab's service, and with it the lab. */
export function LabServiceComboboxField({ ref, keepLabServiceId, onChoose }: Props) {
  const form = useForm<LabWorkRecord>();
  // `reload` is taken out because the rest is spread onto the combobox as its props.
  const { reload, ...list } = useLabServices(keepLabServiceId);
  // Without this permission, the entry for a new service is left out of the list altogether.
  const canAdd = useCan({ on: 'labs', action: 'add' }).ok;
  // Trimmed once for two uses: the text of the entry for a new item and the name with which the
  // form for it opens. Typing " Crown " offers and fills in "Crown".
  const typed = list.inputValue.trim();

  const add = addToList({
    fillOut: () => fillOutLabServiceForm({ initialValues: { name: typed } }),
    reload,
  });

  return (
    <>
      <ComboBoxField<LabWorkRecord>
        {...list}
        ref={ref}
        name="lab_service_id"
        label="الخدمة المخبرية"
        helperText={useNoLabsText(list, 'مخبر بخدماته')}
        searchPlaceholder="البحث عن خدمة أو مخبر..."
        clearable={false}
        textComponent={SensitiveText}
        // Imported lab work may have a lab, but no service.
        validate={() => (isBlank(form.getState().values.lab_id) ? SERVICE_REQUIRED_ERROR : undefined)}
        onChoose={(item) => item && onChoose(item as unknown as LabServiceItem)}
        newItem={canAdd ? { textValue: () => textOf(typed), onPress: add } : undefined}
        testID="lab-work-service"
      >
        {(item, state) => <LabServiceComboboxItem item={item} {...state} />}
      </ComboBoxField>
      <FillOutLabServiceFormModal />
    </>
  );
}
