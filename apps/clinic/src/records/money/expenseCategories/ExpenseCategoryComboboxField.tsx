import { ComboBoxField } from '../../../components/forms/fieldKit/choiceFields';
import type { FieldName } from '../../../components/forms/fieldKit/fieldName';
import { addToList } from '../../../components/pickers/addToList';
import { type ComboboxItem, newItemFor, newItemText } from '../../../components/pickers/comboboxItem';
import { useSystem } from '../../../library/data/liveQueries';
import { useCan } from '../../../library/permissions/useCan';
import { FillOutExpenseCategoryFormModal, fillOutExpenseCategoryForm } from './fillOutExpenseCategoryForm';
import { useExpenseCategoriesList } from './useExpenseCategoriesList';

/** What the clinic spent money on; a category that is missing is added on the spot. */
type Props<Values> = { name: FieldName<Values>; testID?: string };

export function ExpenseCategoryComboboxField<Values>({ name, testID }: Props<Values>) {
  const { db } = useSystem();
  const list = useExpenseCategoriesList();
  const canAdd = useCan({ on: 'expense_categories', action: 'add' }).ok;

  /** Also for the chosen one, until the list has it. */
  const readCategory = async (id: string | null) => {
    const categories = db.selectFrom('expense_categories').select(['id as key', 'name']).where('id', '=', id);
    const category = await categories.executeTakeFirst();
    return category && { key: category.key, textValue: category.name ?? '' };
  };
  const add = addToList({
    fillOut: () => fillOutExpenseCategoryForm({ initialValues: { name: list.inputValue.trim() } }),
    readItem: readCategory,
    reload: list.reload,
  });
  return (
    <>
      <ComboBoxField<Values>
        {...list}
        getTextValueWithExtraPropsForItem={async ({ key }: ComboboxItem) =>
          (await readCategory(key)) ?? { textValue: '' }
        }
        name={name}
        label="الفئة"
        isOptional
        placeholder="اختر الفئة"
        searchPlaceholder="ابحث عن فئة..."
        newItem={canAdd ? newItemFor(list, { text: newItemText('إضافة فئة جديدة'), onPress: add }) : undefined}
        testID={testID}
      />
      <FillOutExpenseCategoryFormModal />
    </>
  );
}
