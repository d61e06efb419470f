/*
 * Draws the patients' rows in a long list and lets a press start reading the patient's page before
 * it is opened. The reader is a lazily imported component that is mounted after painting and fills
 * a ref; the rows reach it through that ref. Openings, edits and the end of the list are reported
 * to the caller through callbacks.
 */
import { type Ref, Suspense, useCallback, useMemo, useRef } from 'react';
import { ErrorBoundary } from '#/components/boundaries/ErrorBoundary';
import { lazyPart } from '#/components/lazyPart';
import { LongList } from '#/components/lists/LongList';
import { useIsPainted } from '#/components/useIsPainted';
import type { Highlights } from '#/library/lists/paging/loadSearchTablePage';
import type { PatientListRow } from '#/records/patients/list/decodePatientRow';
import { PatientListItem } from '#/records/patients/list/PatientListItem';
import { findAlike } from '#/records/patients/namesakes/findAlike';
import type { ReadPatientPage } from '../page/PatientPageReader';

const PatientPageReader = lazyPart(() => import('../page/PatientPageReader'));

type Props = {
  placeKey: string;
  listKey: string;
  rows: readonly PatientListRow[];
  highlights: Highlights;
  searchTerm: string;
  activeId?: string;
  showCreditBalance: boolean;
  onEdit: (patient: PatientListRow) => void;
  onSelect?: (patientId: string) => void;
  /** Called with the index of the row that is opened. */
  onOpen: (index: number) => void;
  onEndReached: () => void;
};

/**
 * Kept outside the component, so the list gets the same function on every render.
 */
const keyOf = ({ id }: PatientListRow) => id;

export function PatientRows({
  placeKey,
  listKey,
  rows,
  highlights,
  searchTerm,
  activeId,
  showCreditBalance,
  onEdit,
  onSelect,
  onOpen,
  onEndReached,
}: Props) {
  const readPage = useRef<ReadPatientPage>(null);
  // Looks into the ref at the time of the press. The function thus stays the same when the reader
  // arrives, and the rows need not be drawn again for it. While there is no reader, the call does
  // nothing.
  const read = useCallback((patientId: string) => readPage.current?.(patientId), []);
  // Worked out from all the rows together, and again when they change; a row whose id is in the
  // result gets hasPhone.
  const alike = useMemo(() => findAlike(rows), [rows]);
  // Whatever a row shows or calls must be among the dependencies, or rows would keep old values,
  // such as the highlights of an earlier search.
  const renderItem = useCallback(
    ({ item, index }: { item: PatientListRow; index: number }) => (
      <PatientListItem
        item={item}
        index={index}
        searchTerm={searchTerm}
        highlights={highlights[item.id]}
        showCreditBalance={showCreditBalance}
        isActive={item.id === activeId}
        hasPhone={alike.has(item.id)}
        onEdit={onEdit}
        onSelect={onSelect}
        onPressIn={read}
        onOpen={onOpen}
      />
    ),
    [searchTerm, highlights, showCreditBalance, activeId, alike, onEdit, onSelect, read, onOpen],
  );
  return (
    <>
      <ReaderAfterPaint reader={readPage} />
      <LongList
        placeKey={placeKey}
        listKey={listKey}
        rows={rows}
        keyOf={keyOf}
        renderItem={renderItem}
        onEndReached={onEndReached}
      />
    </>
  );
}

/** Prefetches the page of a patient who is being pressed. The list neither waits for it nor fails with it. */
const ReaderAfterPaint = ({ reader }: { reader: Ref<ReadPatientPage> }) =>
  useIsPainted() && (
    <ErrorBoundary renderFailure={() => null}>
      <Suspense fallback={null}>
        <PatientPageReader ref={reader} />
      </Suspense>
    </ErrorBoundary>
  );
