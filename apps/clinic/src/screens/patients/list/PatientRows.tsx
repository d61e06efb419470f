import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import { type RefObject, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { FabPlaceholder } from '../../../components/floating/FabPlaceholder';
import type { Highlights } from '../../../library/lists/paging/loadSearchTablePage';
import type { PatientListRow } from '../../../records/patients/list/decodePatientRow';
import { PatientListItem } from '../../../records/patients/list/PatientListItem';

/** Where somebody left a list: the uppermost row, and how far it was pushed out of sight. */
export type ListPlace = { listKey: string; rowKey: string; offset: number };

type Props = {
  /** Another list begins at its top. */
  listKey: string;
  place: RefObject<ListPlace | undefined>;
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
  listKey,
  place,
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
  const list = useRef<LegendListRef>(null);
  const [start] = useState(() => {
    const { current: left } = place;
    const index = left?.listKey === listKey ? rows.findIndex(({ id }) => id === left.rowKey) : -1;
    return left && index > 0 ? { listKey, index: { index, viewOffset: -left.offset } } : undefined;
  });
  const shownKey = useRef(listKey);
  shownKey.current = listKey;
  useLayoutEffect(() => {
    const shown = list.current;
    return () => {
      const first = shown?.anchorVisibleContent({ hold: false });
      place.current = first && { listKey: shownKey.current, rowKey: first.key, offset: first.offset };
    };
  }, [place]);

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
      ref={list}
      data={rows}
      keyExtractor={keyOf}
      renderItem={renderItem}
      extraData={renderItem}
      estimatedItemSize={56}
      dataKey={listKey}
      initialScrollIndex={start?.listKey === listKey ? start.index : undefined}
      onEndReached={onEndReached}
      onEndReachedThreshold={2}
      keyboardShouldPersistTaps="handled"
      ListFooterComponent={FabPlaceholder}
    />
  );
}
