import type { ClinicDatabase, TableName } from '@quorvelane/domain/tables';
import type { Kysely, RawBuilder } from 'kysely';
import { useMemo, useState } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import type { Marked } from './exactFirst';
import type { ListQuery } from './ListQuery';
import { usePaginatedSearchTable } from './usePaginatedSearchTable';

const PAGE_SIZE = 100;

type RowOf<Table extends TableName> = ClinicDatabase[Table] & { id: string } & Marked;

type Options<Table extends TableName, Extra> = {
  table: Table;
  /** How an item is called, with whatever else is shown of it. */
  getTextValueWithExtraPropsForItem: (row: RowOf<Table>) => Extra;
  where?: RawBuilder<boolean>;
  /** Start the list anew when they change. */
  keys?: readonly unknown[];
  limit?: number;
  name?: string;
};

/** Any table: they all have these columns. */
const rowsOf = (db: Kysely<ClinicDatabase>, table: TableName) => db.selectFrom(table as 'patient_profiles').selectAll();

/**
 * The rows of a large table as the items of a picker, found as in the table's own list. What was changed last comes
 * first.
 *
 *     <ComboBox label="المريض" {...useSearchTableCombobox({ table: 'patient_profiles', where, keys, getTextValueWithExtraPropsForItem })} />
 */
export const useSearchTableCombobox = <Table extends TableName, Extra extends { textValue: string }>({
  table,
  getTextValueWithExtraPropsForItem,
  where,
  keys,
  limit = PAGE_SIZE,
  name,
}: Options<Table, Extra>) => {
  const { db } = useSystem();
  const [inputValue, onInputChange] = useState('');
  const { items, isLoading, error, fetchNextPage } = usePaginatedSearchTable<RowOf<Table>>({
    table,
    filterText: inputValue,
    country: useOrganizationCountry(),
    keys,
    buildQuery: (database) =>
      rowsOf(database, table)
        .$if(where !== undefined, (rows) => rows.where(where as RawBuilder<boolean>))
        .orderBy('updated_at', 'desc')
        .orderBy('created_at', 'desc') as unknown as ListQuery<RowOf<Table>>,
    pageSize: limit,
    name,
  });
  return {
    items: useMemo(
      () => items.map((row) => ({ ...row, key: row.id, ...getTextValueWithExtraPropsForItem(row) })),
      [items, getTextValueWithExtraPropsForItem],
    ),
    inputValue,
    onInputChange,
    loadMore: fetchNextPage,
    loadingState: isLoading ? ('loading' as const) : ('idle' as const),
    error,
    /** For a chosen item of which only the key is known; undefined if its row isn't on this device. */
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) => {
      const row = await rowsOf(db, table).where('id', '=', key).executeTakeFirst();
      return row && getTextValueWithExtraPropsForItem(row as unknown as RowOf<Table>);
    },
  };
};
