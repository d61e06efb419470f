/*
 * Lets the user search patients and tick those to filter by. Two queries feed the list: a live one
 * for the pinned patients, and a paged one for everybody or the search results.
 * `listPatientChoices` joins both into rows with dividers. The selection belongs to the parent and
 * changes through `onChange`, while the pinned ids are a snapshot kept here, so ticking a row
 * changes its checkbox but not its place.
 */
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { FilterChoices } from '#/components/pills/FilterChoices';
import { toggleId } from '#/components/pills/filterOptions';
import { useIsMobile } from '#/components/viewport';
import { useLiveQuery } from '#/library/data/liveQueries';
import { usePaginatedSearchTable } from '#/library/lists/paging/usePaginatedSearchTable';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { useOrganization } from '#/library/user/organizationContext';
import { useNamesakes } from '../namesakes/useNamesakes';
import { listPatientChoices, type PatientChoice } from './listPatientChoices';
import { PatientCell } from './PatientCell';
import { createBuildChosenPatientsQuery, createBuildPatientNamesQuery } from './patientNamesQueries';

const PAGE_SIZE = 50;
/**
 * Dividers take the full width, so that the two-column layout on larger screens doesn't put a
 * patient beside one.
 */
const isDivider = ({ kind }: PatientChoice) => kind === 'divider';

export type PatientChoicesProps = {
  selectedIds: readonly string[];
  onChange: (ids: string[]) => void;
  /** The queries' name in performance measurements. */
  queryName: string;
  testID?: string;
};

/** The patients to filter by: first those that were selected when the list opened, then all, or the search results. */
export default function PatientChoices({ selectedIds, onChange, queryName, testID }: PatientChoicesProps) {
  const { organizationId } = useOrganization();
  const [typed, setTyped] = useState('');
  // A patient who is selected now stays in place, because rows must not move under the finger. They move to the top
  // only with the next search.
  const [pinnedIds, setPinnedIds] = useState(selectedIds);
  // Memoized on the snapshot and not on the current selection, so ticking a patient doesn't start
  // another query. Until the first result arrives the list of pinned patients is empty.
  const { data: pinned = [] } = useLiveQuery(
    useMemo(() => createBuildChosenPatientsQuery(organizationId, pinnedIds), [organizationId, pinnedIds]),
    `${queryName}:chosen`,
  );
  const { items, highlights, searchTerm, isLoading, error, fetchNextPage } = usePaginatedSearchTable({
    table: 'patient_profiles',
    filterText: typed,
    country: useOrganizationCountry(),
    keys: [queryName, organizationId],
    buildQuery: createBuildPatientNamesQuery(organizationId),
    pageSize: PAGE_SIZE,
    name: queryName,
  });
  // Both lists are asked about together, so a pinned row can show its distinguishing numbers as
  // well. Search highlights, by contrast, are given to result rows only.
  const namesakeOf = useNamesakes([...pinned, ...items].map(({ id }) => id));
  // A term of spaces counts as no search. This also decides when the list is empty: during a
  // search, no results are enough, even with pinned patients. Without one, there must be no pinned
  // patients either.
  const isSearching = searchTerm.trim() !== '';
  return (
    <FilterChoices
      label="المرضى"
      items={useMemo(() => listPatientChoices(pinned, items, isSearching), [pinned, items, isSearching])}
      keyOf={({ key }) => key}
      columns={useIsMobile() ? 1 : 2}
      isWide={isDivider}
      search={{
        text: typed,
        label: 'بحث عن مريض',
        // Each change of the text takes a new snapshot of the selection. Opened with patient 2 and
        // then ticking 1, the pinned ids stay ['2']. After the next typed letter they are ['2',
        // '1'].
        onChange: (text) => {
          setTyped(text);
          setPinnedIds(selectedIds);
        },
      }}
      isLoading={isLoading}
      hasFailed={Boolean(error)}
      isNothingFound={!isLoading && items.length === 0 && (isSearching || pinned.length === 0)}
      onEndReached={fetchNextPage}
      emptyTitle="لا يوجد مرضى بعد"
      testID={testID}
      renderItem={(item) =>
        item.kind === 'divider' ? (
          <View className="mx-4 my-2 h-px bg-outline-200" />
        ) : (
          <PatientCell
            id={item.id}
            name={item.name}
            namesake={namesakeOf(item.id)}
            {...(item.kind === 'result' && { highlighted: highlights[item.id], searchTerm })}
            isChecked={selectedIds.includes(item.id)}
            onToggle={(id) => onChange(toggleId(selectedIds, id))}
            testID={testID && `${testID}-${item.key}`}
          />
        )
      }
    />
  );
}
