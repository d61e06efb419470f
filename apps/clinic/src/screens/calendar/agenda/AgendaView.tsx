import type { LegendListRef } from '@legendapp/list/react-native';
import { type Ref, useCallback, useEffect, useImperativeHandle, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { PageList } from '#/components/lists/PageList';
import { type CalendarItemSpan, calendarItemKey } from '#/records/appointments/block/calendarItem';
import { RawBlockBase } from '#/records/appointments/block/RawBlockBase';
import { useItemOpener } from '../state/useItemOpener';
import { AgendaDayHeaderRow } from './AgendaDayHeaderRow';
import { type AgendaListRow, findToday, toAgendaRows } from './agendaRows';

/** Asks once to bring an item into sight; `id` is its `calendarItemKey`. */
export type CalendarRevealRequest = { key: string; id: string };
export type AgendaViewHandle = { scrollToToday: () => void };

type Props = {
  items: readonly CalendarItemSpan[];
  /** Their days are counted from it. */
  originDate: Date;
  revealRequest?: CalendarRevealRequest | null;
  ref?: Ref<AgendaViewHandle>;
};

const isHeading = ({ type }: AgendaListRow) => type === 'header';
const typeOf = ({ type }: AgendaListRow) => (type === 'header' ? 'sectionHeader' : 'row');
const keyOf = (row: AgendaListRow) => (row.type === 'header' ? `header-${row.date}` : (row.span.id ?? ''));

/** The calendar's appointments as a list, day by day. */
export function AgendaView({ items, originDate, revealRequest, ref }: Props) {
  const origin = originDate.getTime();
  const axis = useMemo(() => contiguousDayAxis(new Date(origin), 1), [origin]);
  const rows = useMemo(() => toAgendaRows(items, axis), [items, axis]);
  const openerOf = useItemOpener();
  const list = useRef<LegendListRef>(null);

  const scrollToToday = useCallback(() => {
    const index = findToday(rows);
    if (index >= 0) void list.current?.scrollToIndex({ index, animated: true });
  }, [rows]);
  useImperativeHandle(ref, () => ({ scrollToToday }), [scrollToToday]);

  const revealed = useRef<string>(undefined);
  useEffect(() => {
    if (!revealRequest || revealRequest.key === revealed.current) return;
    const index = rows.findIndex((row) => row.type === 'item' && calendarItemKey(row.span.meta) === revealRequest.id);
    // It may come with the next rows.
    if (index < 0) return;
    revealed.current = revealRequest.key;
    void list.current?.scrollToIndex({ index, animated: true, viewPosition: 0.3 });
  }, [revealRequest, rows]);

  const renderItem = useCallback(
    ({ item, index, isPinned }: { item: AgendaListRow; index: number; isPinned?: boolean }) => {
      if (item.type === 'header') return <AgendaDayHeaderRow item={item} isPinned={isPinned} />;
      const isFirst = rows[index - 1]?.type === 'header';
      const isLast = rows[index + 1]?.type !== 'item';
      return (
        <View className={`px-2 ${isFirst ? 'pt-2' : 'pt-1'} ${isLast ? 'pb-2' : ''}`}>
          <RawBlockBase
            span={item.span}
            onPress={openerOf(item.span, axis) ?? undefined}
            testID={`agenda-appointment-${item.span.meta?.id ?? 'unknown'}`}
          />
        </View>
      );
    },
    [rows, openerOf, axis],
  );
  return (
    <PageList
      ref={list}
      rows={rows}
      keyOf={keyOf}
      renderItem={renderItem}
      getItemType={typeOf}
      isHeading={isHeading}
      estimatedItemSize={60}
      placeKey="calendar-agenda"
      listKey={String(origin)}
    />
  );
}
