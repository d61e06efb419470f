import { LegendList } from '@legendapp/list/react-native';
import { useCallback } from 'react';
import { FabPlaceholder } from '../../../components/floating/FabPlaceholder';
import { useListPlace } from '../../../components/lists/useListPlace';
import type { ClinicTreatmentRow } from '../../../records/treatments/list/clinicTreatmentRow';
import { TreatmentListItem } from '../../../records/treatments/list/TreatmentListItem';
import { useChangeTreatmentStatus } from '../../../records/treatments/status/useChangeTreatmentStatus';
import { useCanEditTreatment } from '../../../records/treatments/treatmentAbilities';
import { getFullName } from '../../../utils/getFullName';

type Props = {
  /** Another list begins at its top. */
  listKey: string;
  rows: readonly ClinicTreatmentRow[];
  searchTerm: string;
  /** Called with the place of the row that is opened. */
  onOpen: (index: number) => void;
  onEndReached: () => void;
};

const keyOf = ({ id }: ClinicTreatmentRow) => id;

/** The long list itself: only what is near the window is drawn. */
export function TreatmentRows({ listKey, rows, searchTerm, onOpen, onEndReached }: Props) {
  const place = useListPlace({ placeKey: 'treatments', listKey, rows, keyOf });
  const canEdit = useCanEditTreatment();
  const changeStatus = useChangeTreatmentStatus();
  const renderItem = useCallback(
    ({ item, index }: { item: ClinicTreatmentRow; index: number }) => (
      <TreatmentListItem
        treatment={item}
        index={index}
        patientName={getFullName({ first_name: item.patient_first_name, last_name: item.patient_last_name })}
        searchTerm={searchTerm}
        href={{ pathname: '/treatments/[treatmentId]', params: { treatmentId: item.id } }}
        onOpen={onOpen}
        // Nothing of an archived patient changes.
        onStatusChange={
          !item.patient_archived_at && canEdit(item.assigned_organization_member_id) ? changeStatus : undefined
        }
      />
    ),
    [searchTerm, onOpen, canEdit, changeStatus],
  );
  return (
    <LegendList
      {...place}
      data={rows}
      keyExtractor={keyOf}
      renderItem={renderItem}
      extraData={renderItem}
      estimatedItemSize={56}
      onEndReached={onEndReached}
      onEndReachedThreshold={2}
      keyboardShouldPersistTaps="handled"
      ListFooterComponent={FabPlaceholder}
    />
  );
}
