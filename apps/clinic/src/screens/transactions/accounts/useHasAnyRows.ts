import { sql } from 'kysely';
import { useMemo } from 'react';
import type { BuildQuery } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import type { BuildListQuery } from '#/library/lists/paging/ListQuery';

/** Whether a list has a row, without reading any of it; undefined until that is known. */
export const useHasAnyRows = <Row>(buildQuery: BuildListQuery<Row>, name: string): boolean | undefined => {
  const build = useMemo<BuildQuery<unknown>>(
    () =>
      (...system) =>
        buildQuery(...system)
          .clearOrderBy()
          .clearSelect()
          .select(sql.lit(1).as('one'))
          .limit(1),
    [buildQuery],
  );
  const { data } = useLiveQuery(build, name);
  return data && data.length > 0;
};
