import { useDeferredValue, useMemo } from 'react';
import { useKeptState } from '#/components/lists/useKeptState';
import { useLiveSuspenseQuery, useStartLiveQuery } from '#/library/data/liveQueries';
import { useIsCompletelyEmpty } from '#/library/lists/paging/useIsCompletelyEmpty';
import { createBuildPatientLabWorkQuery, type LabWorkRow } from '#/records/labs/labWorkQueries';
import { createBuildPatientTreatmentsQuery } from '#/records/treatments/list/createBuildPatientTreatmentsQuery';
import { decodeTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { usePatientTreatmentsFilters } from './filters/usePatientTreatmentsFilters';

const groupByTreatment = (rows: readonly LabWorkRow[]) => {
  const byTreatment = new Map<string | null, LabWorkRow[]>();
  for (const row of rows) byTreatment.set(row.treatment_id, [...(byTreatment.get(row.treatment_id) ?? []), row]);
  return byTreatment;
};

/** A patient's treatments by the filters and the search, with the lab work of each. */
export const usePatientTreatments = (patientId: string, placeKey: string) => {
  const { filters, hasFilters, clearFilters } = usePatientTreatmentsFilters();
  const [searchText, setSearchText] = useKeptState(`${placeKey}:search`, '');
  const viewer = useTreatmentViewer();
  // Deferred, so that the former rows stay until the new ones are read.
  const [shownFilters, searchTerm] = [useDeferredValue(filters), useDeferredValue(searchText)];
  const build = useMemo(
    () => createBuildPatientTreatmentsQuery(patientId, shownFilters, searchTerm, viewer),
    [patientId, shownFilters, searchTerm, viewer],
  );
  const buildLabWork = useMemo(() => createBuildPatientLabWorkQuery(patientId), [patientId]);
  // Both queries run at the same time, though the first one suspends.
  useStartLiveQuery(buildLabWork, 'patient:lab-work');
  const { data } = useLiveSuspenseQuery(build, 'patient:treatments');
  const treatments = useMemo(() => data.map(decodeTreatmentRow), [data]);
  const { data: labWorkRows } = useLiveSuspenseQuery(buildLabWork, 'patient:lab-work');
  const labWork = useMemo(() => groupByTreatment(labWorkRows), [labWorkRows]);
  const isNarrowed = hasFilters || searchText !== '';
  const isCompletelyEmpty = useIsCompletelyEmpty({
    isLoading: shownFilters !== filters || searchTerm !== searchText,
    rowCount: treatments.length,
    hasActiveFilters: isNarrowed,
    initial: treatments.length === 0,
  });
  const clear = () => {
    setSearchText('');
    clearFilters();
  };
  return {
    treatments,
    labWork,
    searchText,
    setSearchText,
    /** The filters and the search by which the rows were found. They can lag behind what was typed. */
    shown: { filters: shownFilters, searchTerm },
    isNarrowed,
    isCompletelyEmpty,
    clear,
  };
};
