/*
 * The picker lists the labs that are not archived and lets a permitted user add one without
 * leaving the form. Its state is two form fields: `lab_id` with the chosen id, and `new_lab` with
 * the details of a lab that is not stored yet. `add` fills both from the lab form, and
 * `usePendingComboboxItems` joins the pending lab to the list from the database.
 */
import { ComboBoxField } from '#/components/forms/fieldKit/choiceFields';
import { useKeptField } from '#/components/forms/fieldKit/useKeptField';
import { required } from '#/components/forms/validators';
import { type ComboboxNewItem, newItemText } from '#/components/pickers/comboboxItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { nameOrder } from '#/library/data/nameOrder';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { usePendingComboboxItems } from '#/records/services/form/usePendingComboboxItems';
import { FillOutLabFormModal, fillOutLabForm } from './fillOutLabForm';
import type { PendingLab } from './submitAddOrEditLab';
import { useNoLabsText } from './useNoLabsText';

/**
 * For a lab added here, `lab_id` equals `new_lab.id`, although no row with that id exists until
 * the record is saved.
 */
export type LabPickerValues = { lab_id?: string | null; new_lab?: PendingLab | null };

const logger = createLogger('LabPickerField');

const LAB_REQUIRED_ERROR = 'اختر المخبر';
const textOf = newItemText('إضافة مخبر جديد');

/**
 * Picks one of the clinic's labs. A lab that is added here is kept in the form as `new_lab`, and stored with the form's
 * record.
 */
export function LabPickerField() {
  const { organizationId } = useOrganization();
  const { input: pending } = useKeptField<LabPickerValues, PendingLab | null>('new_lab', { allowNull: true });
  // Without this permission the entry for a new lab is left out, but stored labs can still be
  // picked.
  const canAdd = useCan({ on: 'labs', action: 'add' }).ok;
  const list = useDatabaseList({
    key: ['labs', organizationId],
    autoFilter: true,
    // Archived labs are left out, so they can't be chosen for new work.
    buildQuery: (db) =>
      db
        .selectFrom('labs')
        .select(['id as key', 'name as textValue'])
        .where('organization_id', '=', organizationId)
        .where('archived_at', 'is', null)
        .orderBy(nameOrder('name')),
    getTextValueWithExtraPropsForItem: ({ textValue }) => ({ textValue: textValue ?? '' }),
  });
  // The search text serves twice: in the label of the entry for a new lab, and as the initial name
  // in its form.
  const typed = list.inputValue.trim();
  const noLabs = useNoLabsText(list, 'مخبر');

  // Closing the lab form gives null and leaves both fields as they were. Otherwise the details are
  // kept first and the lab is selected after that, under the id that the lab form has created.
  const add: ComboboxNewItem['onPress'] = async ({ selectItem }) => {
    try {
      const lab = await fillOutLabForm({ initialValues: { name: typed } });
      if (!lab) return;
      pending.onChange(lab);
      selectItem({ key: lab.id, textValue: lab.name });
    } catch (error) {
      logger.error('Failed to fill out lab form', error);
    }
  };

  return (
    <>
      <ComboBoxField<LabPickerValues>
        {...list}
        {...usePendingComboboxItems(list, pending.value || null)}
        name="lab_id"
        label="المخبر"
        helperText={pending.value ? undefined : noLabs}
        placeholder="اختر المخبر"
        searchPlaceholder="البحث عن مخبر..."
        clearable={false}
        textComponent={SensitiveText}
        validate={(id: string) => required(id) && LAB_REQUIRED_ERROR}
        newItem={canAdd ? { textValue: () => textOf(typed), onPress: add } : undefined}
        testID="lab"
      />
      <FillOutLabFormModal />
    </>
  );
}
