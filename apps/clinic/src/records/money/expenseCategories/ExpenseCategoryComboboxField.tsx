/*
 * A form field that picks an expense category from the clinic's list and, for users who may add
 * categories, offers to create one on the spot. The new item opens the form modal rendered beside
 * the field, with the search text as the suggested name. The saved category goes to `addToList` as
 * a list item, together with the list's `reload`.
 */
import { ComboBoxField } from '#/components/forms/fieldKit/choiceFields';
import type { FieldName } from '#/components/forms/fieldKit/fieldName';
import { addToList } from '#/components/pickers/addToList';
import { type ComboboxItem, newItemFor, newItemText } from '#/components/pickers/comboboxItem';
import { useSystem } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { FillOutExpenseCategoryFormModal, fillOutExpenseCategoryForm } from './fillOutExpenseCategoryForm';
import { useExpenseCategoriesList } from './useExpenseCategoriesList';

type Props<Values> = { name: FieldName<Values>; testID?: string };

/** Picks a category of expenses, or adds one that is missing. */
export function ExpenseCategoryComboboxField<Values>({ name, testID }: Props<Values>) {
  const { db } = useSystem();
  const list = useExpenseCategoriesList();
  const canAdd = useCan({ on: 'expense_categories', action: 'add' }).ok;

  /** Reads the selected category's name, for categories that are not in the list yet or were deleted. */
  const readName = async ({ key }: ComboboxItem) => {
    const category = await db.selectFrom('expense_categories').select('name').where('id', '=', key).executeTakeFirst();
    // A category stored without a name gives an empty text; the placeholder is only for a missing
    // row.
    return { textValue: category ? (category.name ?? '') : '(فئة غير متاحة)' };
  };
  const add = addToList({
    fillOut: async () => {
      const category = await fillOutExpenseCategoryForm({ initialValues: { name: list.inputValue.trim() } });
      // A null answer from the form is passed on as it is, so cancelling yields no item.
      return category && { key: category.id, textValue: category.name };
    },
    reload: list.reload,
  });
  return (
    <>
      <ComboBoxField<Values>
        {...list}
        getTextValueWithExtraPropsForItem={readName}
        name={name}
        label="الفئة"
        isOptional
        searchPlaceholder="البحث عن فئة..."
        newItem={canAdd ? newItemFor(list, { text: newItemText('إضافة فئة جديدة'), onPress: add }) : undefined}
        testID={testID}
      />
      <FillOutExpenseCategoryFormModal />
    </>
  );
}
