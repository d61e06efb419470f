import type { JSHandle } from 'playwright-core';
import type { ListQuery } from '../../apps/clinic/src/library/lists/paging/ListQuery.ts';
import { type Query, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';

export const PAGE_SIZE = 70;
export const RUNS = 7;
export const LIMIT_MS = 300;
export const FAR_DOWN = 20_000;

/** The most frequent value of a column, such as the doctor with the most treatments; in a list, as filters take it. */
export const busiest = async (system: JSHandle<DataSystem>, column: string, table: string) => {
  const [row] = await system.evaluate(
    ({ powersync }, sql) => powersync.getAll<{ id: string }>(sql),
    `select ${column} as id from ${table} where ${column} is not null group by 1 order by count(*) desc limit 1`,
  );
  return [row?.id ?? ''];
};

/** The queries of a list's first page. A search reads the rows that are just what was typed, then all others. */
export const firstPageOf = <Row>(list: ListQuery<Row>): Query[] =>
  (list.parts?.() ?? [list]).map((part) => toQuery(part.limit(PAGE_SIZE)));
