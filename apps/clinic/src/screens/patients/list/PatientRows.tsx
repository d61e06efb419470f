import { useCallback, useMemo } from 'react';
import { LongList } from '../../../components/lists/LongList';
import { useStartLiveQuery } from '../../../library/data/liveQueries';
import type { Highlights } from '../../../library/lists/paging/loadSearchTablePage';
import { useOrganization } from '../../../library/user/organizationContext';
import type { PatientListRow } from '../../../records/patients/list/decodePatientRow';
import { PatientListItem } from '../../../records/patients/list/PatientListItem';
import { createBuildToothNumberingSystemQuery } from '../../../records/teeth/toothNumberingSystem';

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
  /** Called with the place of the row that is opened. */
  onOpen: (index: number) => void;
  onEndReached: () => void;
};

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
  const { organizationId } = useOrganization();
  // A patient's treatments can't be read before it is known how the clinic numbers teeth.
  const buildToothNumbering = useMemo(() => createBuildToothNumberingSystemQuery(organizationId), [organizationId]);
  useStartLiveQuery(buildToothNumbering, 'organization:toothNumbering');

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
    <LongList
      placeKey={placeKey}
      listKey={listKey}
      rows={rows}
      keyOf={keyOf}
      renderItem={renderItem}
      onEndReached={onEndReached}
    />
  );
}
