import { ComboBoxField, type ComboBoxFieldProps } from '#/components/forms/fieldKit/choiceFields';
import { addToList } from '#/components/pickers/addToList';
import { newItemFor, newItemText } from '#/components/pickers/comboboxItem';
import { useCan } from '#/library/permissions/useCan';
import { FillOutServiceFormModal, fillOutServiceForm } from './form/fillOutServiceForm';
import type { ServiceItem } from './list/serviceItem';
import { useServices } from './list/useServices';

type Props<Values> = Pick<
  ComboBoxFieldProps<Values>,
  'ref' | 'name' | 'label' | 'validate' | 'isOptional' | 'readOnly' | 'testID'
> & {
  /** Called when the user chooses a service; the item has its price. */
  onChoose?: (service: ServiceItem) => void;
};

/**
 * Picks a service of the clinic, or adds one that is missing. The form holds its id.
 *
 *     <ServiceComboboxField<TreatmentRecord> name="treatment_type_id" onChoose={({ amount }) => fillIn(amount)} />
 */
export function ServiceComboboxField<Values>({ label = 'الخدمة', onChoose, ...field }: Props<Values>) {
  const { reload, ...list } = useServices({ hideArchived: true });
  const canAdd = useCan({ on: 'treatment_types', action: 'add' }).ok;
  const typed = list.inputValue.trim();

  const add = addToList({
    fillOut: () => fillOutServiceForm({ initialValues: { name: typed } }),
    reload,
  });

  return (
    <>
      <ComboBoxField<Values>
        {...field}
        {...list}
        label={label}
        searchPlaceholder="البحث عن خدمة..."
        clearable={false}
        onChoose={(item) => item && onChoose?.(item as unknown as ServiceItem)}
        newItem={canAdd ? newItemFor(list, { text: newItemText('إضافة خدمة جديدة'), onPress: add }) : undefined}
      />
      <FillOutServiceFormModal />
    </>
  );
}
