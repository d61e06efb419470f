import { useMemo, useRef } from 'react';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import { createBuildNamesakesQuery } from './createBuildNamesakesQuery';

export type Namesake = RowOf<typeof createBuildNamesakesQuery>;

/** By id, those of some patients whose name others have, too. */
export const useNamesakes = (ids: readonly string[]): ReadonlyMap<string, Namesake> => {
  const asked = JSON.stringify(ids);
  const { data } = useLiveQuery(
    useMemo(() => createBuildNamesakesQuery(JSON.parse(asked)), [asked]),
    'patients:namesakes',
  );
  // While other patients are looked up, those who stay keep their numbers.
  const known = useRef(data);
  known.current = data ?? known.current;
  const rows = known.current;
  return useMemo(() => new Map(rows?.map((row) => [row.id, row])), [rows]);
};
