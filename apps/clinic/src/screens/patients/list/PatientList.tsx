/*
 * Joins the search term of the parent, the filters and the sorting into one query, and shows its
 * rows or an empty state, with the toolbar above and the sync or import progress below. `edit` is
 * the one way into the form: rows, the add buttons and links to a new record all pass through it,
 * and it notes whom the form is for. Saving a new patient leads back to the list by searching for
 * the full name. The form, the age range and some hints are loaded when first needed.
 */
import { useGlobalSearchParams } from 'expo-router';
import Plus from 'lucide-react-native/icons/plus';
import { Suspense, useCallback, useRef, useState } from 'react';
import { View } from 'react-native';
import { FabSlot } from '#/components/floating/FabSlot';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { SortMenu } from '#/components/lists/SortMenu';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useIsCompletelyEmpty } from '#/library/lists/paging/useIsCompletelyEmpty';
import { useNewRecordLink } from '#/library/lists/urlState/useNewRecordLink';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { PatientRecord } from '#/records/patients/form/patientRecord';
import { formatPatientCount } from '#/records/patients/formatPatientCount';
import type { PatientListRow } from '#/records/patients/list/decodePatientRow';
import { changeFilters } from '#/records/patients/list/patientFilters';
import { PATIENT_SORT_LABELS } from '#/records/patients/list/patientSorts';
import { ADD_PATIENT_LABEL, ADD_PATIENTS } from '#/records/patients/patientAbilities';
import { getFullName } from '#/utils/getFullName';
import { usePatientFilters } from '../filters/usePatientFilters';
import { ImportProgress } from '../import/ImportProgress';
import { PatientListToolbar } from './PatientListToolbar';
import { PatientRows } from './PatientRows';
import { PatientsEmptyState } from './PatientsEmptyState';
import { usePatientRows } from './usePatientRows';

// Loaded when it is first opened: most people only look at the list.
const SearchedPatientForm = lazyPart(() => import('./SearchedPatientForm'));
const PatientFilterWords = lazyPart(() => import('./PatientFilterWords'));
const ArchivedWithNumber = lazyPart(() => import('#/records/patients/archive/ArchivedWithNumber'));
const PatientAgeFilter = lazyPart(() => import('../filters/PatientAgeFilter'));

type Props = {
  searchTerm: string;
  onSearch: (text: string) => void;
  embedded: boolean;
  onPatientSelected?: (patientId: string) => void;
};

/**
 * One array for all renders, so that nothing below takes an empty list for a changed one.
 */
const NO_ROWS: readonly PatientListRow[] = [];

/** The list of patients: searched, filtered and sorted, with the form that adds and edits them. */
export function PatientList({ searchTerm, onSearch, embedded, onPatientSelected }: Props) {
  const isTouch = useIsTouch();
  const { numberFormatter } = useLocale();
  // The patient named in the address; an embedded list ignores it and marks no row as active.
  const { patientId: openId } = useGlobalSearchParams<{ patientId?: string }>();
  const [filters, setFilters] = usePatientFilters({ embedded });
  // Replaces the filters instead of changing the current ones, so none of them is left over.
  const clearFilters = () => setFilters(() => ({ clear: true }));
  const { rows: read, sorting, hasAny, ...list } = usePatientRows({ filters, searchTerm });
  // During the first sync, patients whose payments haven't arrived yet would seem to owe them.
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  const isByMoney = Boolean(filters.hasBalance || filters.overdue);
  // With a filter by money the list stays empty until the first sync is completed, even when rows
  // were read.
  const rows = isByMoney && !isSynced ? NO_ROWS : read;
  const isFiltered = searchTerm !== '' || !filters.clear;
  // Tells a clinic without any patients from a list where the search or the filters found nobody.
  // Until the sync is completed and `hasAny` is known, it counts as loading. `hasAny` stands for
  // one row: when 0 rows are shown but patients exist, the count is max(0, 1) = 1, and the clinic
  // isn't taken for empty.
  const isCompletelyEmpty = useIsCompletelyEmpty({
    isLoading: list.isLoading || list.isRefreshing || hasAny === undefined || !isSynced,
    rowCount: Math.max(rows.length, hasAny ? 1 : 0),
    hasActiveFilters: isFiltered,
  });
  const { trackResultOpened } = useListSearchTracking('patients', searchTerm);

  const options = useLazyLayer();
  // This layer and the form are rendered once they are wanted, which is what loads their code;
  // `isOpen` is passed on separately.
  const ageRange = useLazyLayer();
  const form = useLazyLayer();
  /** The patient who is edited, or what is known of a new one. */
  const [record, setRecord] = useState<PatientRecord>();
  // The search term as it was when the form opened. The form gets this copy, since saving changes
  // the search term while the form may still be there. Adding after a search for "سامر" without
  // results keeps "سامر" here; had it found three rows, this would be an empty text.
  const [searchedFor, setSearchedFor] = useState('');
  // A patient without an id is new, also when something is known of them already.
  const isNew = !record?.id;
  // Gets the focus when the form for a new patient closes, and just on touch, where this button is
  // rendered.
  const addButton = useRef<View>(null);
  const { open: openForm } = form;
  // Sets both states each time, or the form would open with the patient or the search from the
  // last time. `useCallback` keeps it the same between renders, as the callback for the link below
  // depends on it.
  const edit = useCallback(
    (patient?: PatientRecord, searched = '') => {
      setRecord(patient);
      setSearchedFor(searched);
      openForm();
    },
    [openForm],
  );
  // What found somebody is who was looked for before.
  const add = () => edit(undefined, rows.length > 0 ? '' : searchTerm);
  // The arrow function drops whatever the hook may pass, so a link opens the form without a
  // patient or a search.
  useNewRecordLink(
    'patient',
    ADD_PATIENTS,
    useCallback(() => edit(), [edit]),
  );

  // The floating button is left out when the list is empty without a search or filter: the empty
  // state has its own ways to add and import. The lazy parts wait in `Suspense` boundaries beside
  // the rows, so that loading one doesn't blank the list.
  return (
    <View className="flex-1 bg-background-0">
      <FabSlot />
      <PatientListToolbar
        searchTerm={searchTerm}
        onSearch={onSearch}
        selectedFilters={filters}
        setSelectedFilters={setFilters}
        openAgeRange={ageRange.open}
        onAdd={add}
        options={options}
        isLoading={list.isLoading}
        isEmpty={isCompletelyEmpty}
        embedded={embedded}
      >
        {rows.length > 0 && (
          <>
            <Text testID="patient-count" className="shrink-0 text-sm text-typography-500">
              {list.filteredCount ? formatPatientCount(list.filteredCount, numberFormatter.format) : ''}
            </Text>
            <SortMenu
              {...sorting}
              labels={PATIENT_SORT_LABELS}
              trackAs="patients"
              testID="patient-sort-trigger"
              accessibilityLabel="ترتيب المرضى"
              triggerClassName="min-w-0 shrink"
            />
          </>
        )}
      </PatientListToolbar>
      {!filters.clear && (
        <Suspense fallback={null}>
          <PatientFilterWords filters={filters} onClear={clearFilters} />
        </Suspense>
      )}
      {searchTerm !== '' && !filters.archived && (
        <Suspense fallback={null}>
          <ArchivedWithNumber typed={searchTerm} />
        </Suspense>
      )}
      {rows.length > 0 ? (
        <View testID="patients" className="flex-1">
          <PatientRows
            placeKey={embedded ? 'patients:panel' : 'patients'}
            listKey={list.serializedKey}
            rows={rows}
            highlights={list.highlights}
            searchTerm={list.searchTerm}
            activeId={embedded ? undefined : openId}
            showCreditBalance={isByMoney}
            onEdit={edit}
            onSelect={onPatientSelected}
            onOpen={trackResultOpened}
            onEndReached={list.fetchNextPage}
          />
        </View>
      ) : (
        <PatientsEmptyState
          list={list}
          isFiltered={isFiltered}
          searchTerm={searchTerm}
          onClearFilters={() => {
            // Both must go: either of them alone could still hide everybody.
            onSearch('');
            clearFilters();
          }}
          clearTestID="clear-patient-filters"
          onAdd={add}
          onImport={options.open}
        />
      )}
      {isTouch && (rows.length > 0 || isFiltered) && (
        <ProtectedButton
          as={BottomSheetFab}
          ability={ADD_PATIENTS}
          ref={addButton}
          icon={Plus}
          label={ADD_PATIENT_LABEL}
          placement="bottom left"
          onPress={add}
          testID="add-patient-button"
        />
      )}
      {/* Below the list: its rows stay where they are when this goes. */}
      {!isSynced && rows.length > 0 ? <InitialSyncIndicator name="المرضى" /> : <ImportProgress />}
      <Suspense fallback={null}>
        {ageRange.isWanted && (
          <PatientAgeFilter
            isOpen={ageRange.isOpen}
            onClose={ageRange.close}
            ageRange={filters.ageRange}
            onAgeRangeChange={(range) =>
              setFilters((current) => changeFilters(current, { ageRange: range ?? undefined }))
            }
          />
        )}
        {form.isWanted && (
          <SearchedPatientForm
            searchTerm={searchedFor}
            isOpen={form.isOpen}
            onClose={form.close}
            finalFocusRef={isTouch && isNew ? addButton : undefined}
            initialValues={record}
            onSave={(saved) => {
              // After an edit the search and the filters stay as they are.
              if (!isNew) return;
              // Shows the new patient, whom the search or the filters might hide.
              onSearch(getFullName(saved));
              clearFilters();
            }}
          />
        )}
      </Suspense>
    </View>
  );
}
