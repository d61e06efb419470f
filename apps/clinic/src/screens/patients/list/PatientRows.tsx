import { LegendList } from '@legendapp/list/react-native';
import { useCallback } from 'react';
import { FabPlaceholder } from '../../../components/floating/FabPlaceholder';
import { useListPlace } from '../../../components/lists/useListPlace';
import type { Highlights } from '../../../library/lists/paging/loadSearchTablePage';
import type { PatientListRow } from '../../../records/patients/list/decodePatientRow';
import { PatientListItem } from '../../../records/patients/list/PatientListItem';

type Props = {
  /** Names the list, and what it shows: it comes back where it was left. */
  placeKey: string;
  listKey: string;
  rows: readonly PatientListRow[];
  highlights: Highlights;
  searchTerm: string;
  activeId?: string;
  showCreditBalance: boolean;
  onEdit: (patient: PatientListRow) => void;
  onSelect?: (patientId: string) => void;
  /** Called with the place of the row that is opened. */
  onOpen: (index: number) => void;
  onEndReached: () => void;
};

const keyOf = ({ id }: PatientListRow) => id;

/** The long list itself: only what is near the window is drawn. */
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
  const place = useListPlace({ placeKey, listKey, rows, keyOf });
  const renderItem = useCallback(
    ({ item, index }: { item: PatientListRow; index: number }) => (
      <PatientListItem
        item={item}
        index={index}
        searchTerm={searchTerm}
        highlights={highlights[item.id]}
        showCreditBalance={showCreditBalance}
        isActive={item.id === activeId}
        onEdit={onEdit}
        onSelect={onSelect}
        onOpen={onOpen}
      />
    ),
    [searchTerm, highlights, showCreditBalance, activeId, onEdit, onSelect, onOpen],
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
