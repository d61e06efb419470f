import { useCallback, useMemo, useState } from 'react';
import { useLiveQuery } from '../../library/data/liveQueries';
import { createBuildClinicCountryQuery } from './createBuildClinicCountryQuery';
import { createBuildPatientsQuery } from './createBuildPatientsQuery';

const PAGE_SIZE = 50;

/** The clinic's patients that match what was typed, a page at a time. */
export const usePatients = ({ organizationId, searchTerm }: { organizationId: string; searchTerm: string }) => {
  const [pages, setPages] = useState({ searchTerm, count: 1 });
  const limit = PAGE_SIZE * (pages.searchTerm === searchTerm ? pages.count : 1);

  const { data: [clinic] = [] } = useLiveQuery(
    useMemo(() => createBuildClinicCountryQuery(organizationId), [organizationId]),
    'organization:country',
  );
  const country = clinic?.country;
  const build = useMemo(
    () => createBuildPatientsQuery({ organizationId, searchTerm, country, limit }),
    [organizationId, searchTerm, country, limit],
  );
  const { data, isLoading, error } = useLiveQuery(build, 'patients:list');

  // While the next rows are read, the last ones stay.
  const [shown, setShown] = useState(data);
  if (data && data !== shown) setShown(data);
  const patients = data ?? shown ?? [];

  const loadMore = useCallback(() => {
    if (patients.length < limit) return;
    setPages({ searchTerm, count: limit / PAGE_SIZE + 1 });
  }, [patients.length, limit, searchTerm]);

  return { patients, isLoading, error, loadMore };
};
