import { useDatabaseList } from '../../../library/lists/paging/useDatabaseList';
import { useNullableOrganization } from '../../../library/user/organizationContext';

type Named = { name: string | null };

const nameOf = ({ name }: Named) => ({ textValue: name ?? '' });

/** The clinic's categories of expenses to pick from. */
export const useExpenseCategoriesList = () => {
  const { organizationId = '' } = useNullableOrganization();
  return useDatabaseList({
    name: 'expense-form:categories',
    key: ['expense_categories', organizationId],
    autoFilter: true,
    buildQuery: (db) =>
      db
        .selectFrom('expense_categories')
        .select(['id', 'id as key', 'name', 'hex_color'])
        .where('organization_id', '=', organizationId)
        .orderBy('name')
        .orderBy('id'),
    getTextValueWithExtraPropsForItem: nameOf,
  });
};
