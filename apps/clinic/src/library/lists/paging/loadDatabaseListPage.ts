import { countRows } from './countRows';
import type { Page, PageRequest } from './createPageReader';
import type { BuildFilteredQuery, QuerySystem } from './ListQuery';
import { timeListQuery } from './timeListQuery';

export type DatabaseListSource<Row, Extra> = {
  buildQuery: BuildFilteredQuery<Row>;
  /** How an item is called, with whatever else is shown of it. */
  getTextValueWithExtraPropsForItem: (row: Row) => Extra | Promise<Extra>;
  /** Reads everything at once, for lists that are short by nature. */
  autoFilter?: boolean;
  /** Doesn't count the rows first, but reads on until a page is not full. */
  skipCount?: boolean;
  name?: string;
};

export const loadDatabaseListPage = async <Row, Extra>(
  { db, dialect, dbHelpers }: QuerySystem,
  source: DatabaseListSource<Row, Extra>,
  filterText: string,
  { cursor, pageSize }: PageRequest,
): Promise<Page<Row & Extra>> => {
  const { buildQuery, getTextValueWithExtraPropsForItem, autoFilter, skipCount, name } = source;
  const timed = (part: string) => name && `${name}:${part}`;
  const query = buildQuery(db, dialect, dbHelpers, filterText);
  const complete = (rows: Row[]) =>
    Promise.all(rows.map(async (row) => ({ ...row, ...(await getTextValueWithExtraPropsForItem(row)) })));

  if (!query || autoFilter) {
    const items = query ? await complete(await timeListQuery(timed('autofilter'), () => query.execute())) : [];
    return { items, nextCursor: undefined };
  }
  const count = skipCount ? undefined : await timeListQuery(timed('count'), () => countRows({ db }, query));
  const readPage = () => query.limit(pageSize).offset(cursor).execute();
  const items = count === 0 ? [] : await complete(await timeListQuery(timed('page'), readPage));
  const end = cursor + pageSize;
  return { items, nextCursor: end <= (count ?? cursor + items.length) ? end : undefined };
};
