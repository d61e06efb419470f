/*
 * Supplies the current clinic's expense categories as a list for pickers, with each category's
 * name as its text.
 */
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildExpenseCategoriesQuery } from './createBuildExpenseCategoriesQuery';

type Named = { name: string | null };

const described = ({ name }: Named) => ({ textValue: name ?? '' });

/** The clinic's categories of expenses to pick from. */
export const useExpenseCategoriesList = () => {
  // A hook can't be skipped, so without an organization the list is still set up, with an empty
  // id.
  const organizationId = useNullableOrganization().organizationId ?? '';
  return useDatabaseList({
    name: 'expense-form:categories',
    key: ['expense_categories', organizationId],
    autoFilter: true,
    buildQuery: createBuildExpenseCategoriesQuery(organizationId),
    getTextValueWithExtraPropsForItem: described,
  });
};
