/*
 * Draws the loaded treatments as a long list in which each row links to its treatment's page. The
 * parent owns the data: it passes the rows in, hears which index was opened and is asked for more
 * at the end. Whether a row's status can be changed is decided here, row by row, from the
 * patient's archive state and the member to whom the treatment is assigned.
 */
import { useCallback } from 'react';
import { LongList } from '#/components/lists/LongList';
import type { ClinicTreatmentRow } from '#/records/treatments/list/clinicTreatmentRow';
import { TreatmentListItem } from '#/records/treatments/list/TreatmentListItem';
import { useChangeTreatmentStatus } from '#/records/treatments/status/useChangeTreatmentStatus';
import { useCanEditTreatment } from '#/records/treatments/treatmentAbilities';
import { getFullName } from '#/utils/getFullName';

type Props = {
  /** Identifies the filters, search and sort order: when it changes, the list scrolls to its top. */
  listKey: string;
  rows: readonly ClinicTreatmentRow[];
  searchTerm: string;
  /** Called with the index of the row that is opened. */
  onOpen: (index: number) => void;
  onEndReached: () => void;
};

/**
 * Declared outside the component, so that the list gets the same function at each render.
 */
const keyOf = ({ id }: ClinicTreatmentRow) => id;

export function TreatmentRows({ listKey, rows, searchTerm, onOpen, onEndReached }: Props) {
  const canEdit = useCanEditTreatment();
  const changeStatus = useChangeTreatmentStatus();
  // Keeps its identity until one of the four dependencies changes, so new rows alone don't give
  // the list a new renderer. Anything else that the item comes to read from the component must
  // join the dependencies, or rows will show old values.
  const renderItem = useCallback(
    ({ item, index }: { item: ClinicTreatmentRow; index: number }) => (
      <TreatmentListItem
        treatment={item}
        index={index}
        patientName={getFullName({ first_name: item.patient_first_name, last_name: item.patient_last_name })}
        patientNumber={item.patient_number}
        isPatientArchived={Boolean(item.patient_archived_at)}
        searchTerm={searchTerm}
        href={{ pathname: '/treatments/[treatmentId]', params: { treatmentId: item.id } }}
        onOpen={onOpen}
        // The treatments of archived patients are read-only.
        onStatusChange={
          !item.patient_archived_at && canEdit(item.assigned_organization_member_id) ? changeStatus : undefined
        }
      />
    ),
    [searchTerm, onOpen, canEdit, changeStatus],
  );
  return (
    <LongList
      placeKey="treatments"
      listKey={listKey}
      rows={rows}
      keyOf={keyOf}
      renderItem={renderItem}
      onEndReached={onEndReached}
    />
  );
}
