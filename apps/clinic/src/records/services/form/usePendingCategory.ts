/*
 * Offers the stored categories of the clinic together with at most one category that so far exists
 * only in the form. The database list supplies the stored ones, the form field `new_category`
 * holds the other, and `usePendingComboboxItems` merges the two for display and for looking up
 * texts. A created category gets its id here, before it is stored, so the picker can select it
 * like a stored one.
 */
import { useKeptField } from '#/components/forms/fieldKit/useKeptField';
import { type ComboboxItem, type ComboboxNewItem, newItemFor } from '#/components/pickers/comboboxItem';
import { nameOrder } from '#/library/data/nameOrder';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { createLogger } from '#/library/logging/createLogger';
import { useOrganization } from '#/library/user/organizationContext';
import { createId } from '#/utils/createId';
import type { CategoryTable, PendingCategory } from './pendingCategory';
import type { ServiceFormValues } from './submitAddOrEditService';
import { usePendingComboboxItems } from './usePendingComboboxItems';

const logger = createLogger('usePendingCategory');

type Options = {
  table: CategoryTable;
  canCreate: boolean;
  /** Asks for the name of a new category if none was typed. */
  askName: () => Promise<PendingCategory | null>;
  newItemText: (typed?: string) => string;
};

/**
 * The props of a form's category picker. A category that is added there is kept in the form as `new_category`, and
 * stored with the form's record.
 */
export const usePendingCategory = ({ table, canCreate, askName, newItemText }: Options) => {
  const { organizationId } = useOrganization();
  const { input: pending } = useKeptField<Pick<ServiceFormValues, 'new_category'>, PendingCategory | null>(
    'new_category',
    { allowNull: true },
  );
  const list = useDatabaseList({
    key: [table, organizationId],
    autoFilter: true,
    buildQuery: (db) =>
      db
        .selectFrom(table)
        .select(['id as key', 'name as textValue'])
        .where('organization_id', '=', organizationId)
        .orderBy(nameOrder('name')),
    getTextValueWithExtraPropsForItem: ({ textValue }) => ({ textValue: textValue ?? '' }),
  });
  // An empty field becomes null, which leaves the list as it is. Otherwise the pending category
  // comes first, and a stored row with the same id is left out, so the category isn't shown twice.
  const { items, getTextValueWithExtraPropsForItem } = usePendingComboboxItems(list, pending.value || null);
  const typed = list.inputValue.trim();

  // The field and the picker must get the same id, since submitting compares nothing but the
  // values in the form. A second new category replaces the first in the field.
  const choose = (category: PendingCategory, selectItem: (item: ComboboxItem) => void) => {
    pending.onChange(category);
    selectItem({ key: category.id, textValue: category.name });
  };
  // Typed text is used at once, trimmed: "  Crowns " gives a category named "Crowns" without a
  // dialog. Only blank text asks for a name, and a null answer or an empty name leaves the form
  // unchanged.
  const create: ComboboxNewItem['onPress'] = async ({ selectItem }) => {
    if (typed) return choose({ id: createId(), name: typed }, selectItem);
    try {
      const category = await askName();
      if (category?.name) choose(category, selectItem);
    } catch (error) {
      logger.error('Error creating a category via the dialog', error);
    }
  };

  return {
    comboboxProps: { ...list, items, getTextValueWithExtraPropsForItem },
    newItem: canCreate
      ? newItemFor({ ...list, items }, { text: newItemText, onPress: create, isDisabled: list.loadingState !== 'idle' })
      : undefined,
  };
};
