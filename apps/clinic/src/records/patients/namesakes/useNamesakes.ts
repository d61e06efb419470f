import { useMemo, useRef } from 'react';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import { createBuildNamesakesQuery } from './createBuildNamesakesQuery';

export type Namesake = RowOf<typeof createBuildNamesakesQuery>;

type Id = string | null | undefined;

/** Finds those of the given patients who share their name with others. */
export const useNamesakes = (ids: readonly Id[]): ((id: Id) => Namesake | undefined) => {
  const asked = JSON.stringify(ids);
  const { data } = useLiveQuery(
    useMemo(() => createBuildNamesakesQuery(JSON.parse(asked)), [asked]),
    'patients:namesakes',
  );
  // The previous result stays until the new one is there, so that numbers on screen don't flicker.
  const known = useRef(data);
  known.current = data ?? known.current;
  const rows = known.current;
  return useMemo(() => {
    const byId = new Map<Id, Namesake>(rows?.map((row) => [row.id, row]));
    return (id) => byId.get(id);
  }, [rows]);
};
