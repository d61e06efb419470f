/*
 * Turns calendar items into rows with `toAgendaRows` and draws each row by its type in one list,
 * below a strip of the hours with their free doctors. The rows are computed anew when the items,
 * the doctors or the minute change, so visits move past "now" while the screen stays open. All
 * scrolling, whether to today, to an hour or to a requested item, looks up an index in the current
 * rows, so these callbacks must follow `rows`.
 */
import type { LegendListRef } from '@legendapp/list/react-native';
import { useValue } from '@legendapp/state/react';
import { type Ref, useCallback, useEffect, useImperativeHandle, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { DayAxisProvider } from '#/components/calendar/calendarContext';
import { contiguousDayAxis } from '#/components/calendar/dayAxis';
import { daysFrom } from '#/components/calendar/dayTime';
import { PageList } from '#/components/lists/PageList';
import { minute$ } from '#/library/locale/deviceLocale';
import {
  type CalendarItemSpan,
  calendarItemKey,
  isAppointment,
  type TaskToggleProps,
} from '#/records/appointments/block/calendarItem';
import { RawBlockBase } from '#/records/appointments/block/RawBlockBase';
import { WaitingVisit, WaitingVisits } from '#/records/appointments/WaitingVisits';
import { TaskCompletionToggle } from '#/records/tasks/TaskCompletionToggle';
import { AllDayChip } from '../allDay/AllDayChip';
import type { DoctorOfDay } from '../people/doctorsOfDay';
import { useItemOpener } from '../state/useItemOpener';
import { AgendaDayHeaderRow } from './AgendaDayHeaderRow';
import { AgendaHourRow } from './AgendaHourRow';
import { type AgendaHour, type AgendaItem, type AgendaListRow, findNow, toAgendaRows } from './agendaRows';
import { FreeHours } from './FreeHours';

/** A request to scroll to an item, which is answered once for each `key`. `id` is the item's `calendarItemKey`. */
export type CalendarRevealRequest = { key: string; id: string };
export type AgendaViewHandle = { scrollToToday: () => void };

type Props = {
  items: readonly CalendarItemSpan[];
  /** The date of the items' day 0. */
  originDate: Date;
  /** The doctors of a day; a stable function. Left out, only days with items are listed. */
  doctorsOn?: (column: number) => readonly DoctorOfDay[];
  /**
   * To scroll to the same item again, pass a new `key`; a new object with the old key does
   * nothing.
   */
  revealRequest?: CalendarRevealRequest | null;
  ref?: Ref<AgendaViewHandle>;
};

const isHeading = ({ type }: AgendaListRow) => type === 'header' || type === 'hour';
const typeOf = ({ type }: AgendaListRow) => type;
/**
 * Keys must stay the same when the rows are rebuilt each minute. A day has at most one group of
 * each type, so type and day suffice for groups; hours add their number or "now".
 */
const keyOf = (row: AgendaListRow) => {
  if (row.type === 'header') return `header-${row.date}`;
  // An absence of several days has a row on each.
  if (row.type === 'item') return `${row.span.id} ${row.dayStart.getTime()}`;
  return `${row.type}-${row.dayStart.getTime()}-${row.type === 'hour' ? row.hour : ''}`;
};
/** A task's checkbox, large enough for a finger. */
const TaskToggle = (props: TaskToggleProps) => <TaskCompletionToggle {...props} size={20} />;

/**
 * Null passes, as it means that all doctors are free; undefined means that nothing is known to
 * show. "now" is left out because the strip computes a clock time from the hour.
 */
const isOpenHour = (row: AgendaListRow): row is AgendaHour =>
  row.type === 'hour' && row.hour !== 'now' && row.free !== undefined;
/**
 * Groups hold several items in one row, so a search for an item has to look inside them.
 */
const itemsOf = (row: AgendaListRow): readonly AgendaItem[] => {
  if (row.type === 'item') return [row];
  return 'items' in row ? row.items : [];
};
/**
 * Reads the clock when it is called, as the list may ask for its start long after the render.
 */
const findStart = (rows: readonly AgendaListRow[]) => findNow(rows, new Date());

/** The calendar's items as a list, day by day. It opens at the current time. */
export function AgendaView({ items, originDate, doctorsOn, revealRequest, ref }: Props) {
  // A number, so that an equal date in a new object doesn't rebuild the axis and all rows.
  const origin = originDate.getTime();
  // The axis has one column, so `doctorsOn` is asked about column 0 alone. Visits on other days
  // are still listed, but without numbered hour headings.
  const axis = useMemo(() => contiguousDayAxis(new Date(origin), 1), [origin]);
  const minute = useValue(minute$);
  const rows = useMemo(
    () => toAgendaRows(items, { axis, now: new Date(minute), doctorsOn }),
    [items, axis, minute, doctorsOn],
  );
  const openerOf = useItemOpener();
  const list = useRef<LegendListRef>(null);

  const scrollToToday = useCallback(() => {
    // -1 if there is neither a "now" nor a later day; the list then stays where it is.
    const index = findStart(rows);
    if (index >= 0) void list.current?.scrollToIndex({ index, animated: true });
  }, [rows]);
  useImperativeHandle(ref, () => ({ scrollToToday }), [scrollToToday]);

  const openHours = useMemo(() => rows.filter(isOpenHour), [rows]);
  // `indexOf` compares by identity, which works because `openHours` holds the very objects of
  // `rows`.
  const showHour = (hour: AgendaHour) =>
    void list.current?.scrollToIndex({ index: rows.indexOf(hour), animated: true });

  // The key of the last answered request. A ref, as remembering it needs no render.
  const revealed = useRef<string>(undefined);
  useEffect(() => {
    if (!revealRequest || revealRequest.key === revealed.current) return;
    // A visit in the waiting group leads to the group's row, and an item that spans several days
    // to its first row.
    const index = rows.findIndex((row) =>
      itemsOf(row).some(({ span }) => calendarItemKey(span.meta) === revealRequest.id),
    );
    // The item may still be loading.
    if (index < 0) return;
    // Set only once the row is found: if it were set before the check above, a request for an item
    // that loads later would be lost.
    revealed.current = revealRequest.key;
    void list.current?.scrollToIndex({ index, animated: true, viewPosition: 0.3 });
  }, [revealRequest, rows]);

  const renderItem = useCallback(
    ({ item, index, isPinned }: { item: AgendaListRow; index: number; isPinned?: boolean }) => {
      if (item.type === 'header') return <AgendaDayHeaderRow item={item} isPinned={isPinned} />;
      if (item.type === 'hour') return <AgendaHourRow item={item} />;
      // The block shows the times of this day, but a press opens the item with its whole times. An
      // absence since yesterday is drawn from midnight, yet opens with its real start.
      const blockOf = ({ span, whole: { meta = {}, ...times } }: AgendaItem) => ({
        span,
        TaskToggle,
        onPress: openerOf({ ...times, meta }, axis) ?? undefined,
        testID: isAppointment(meta) ? `agenda-appointment-${meta.id ?? 'unknown'}` : `agenda-${times.id}`,
      });
      if (item.type === 'waiting') {
        return (
          <View className="px-2">
            <WaitingVisits>
              {item.items.map((visit) => (
                <WaitingVisit key={visit.span.id} {...blockOf(visit)} doctorName={visit.doctor?.shortName} />
              ))}
            </WaitingVisits>
          </View>
        );
      }
      // What remains are the groups "away" and "allDay". Their chips get the column of this row's
      // day, since the same item can stand on several days.
      if (item.type !== 'item') {
        return (
          <View className="flex-row flex-wrap gap-1 px-2 pt-2 pb-1">
            {item.items.map(({ whole }) => (
              <View key={whole.id} className="grow basis-[45%]">
                <AllDayChip span={whole} column={daysFrom(axis.rangeStart, item.dayStart)} />
              </View>
            ))}
          </View>
        );
      }
      // Wider padding at both ends of a run of items. Before the first and after the last row the
      // neighbour is undefined, which also counts as an end. This look at neighbours is why
      // `renderItem` depends on `rows`.
      const isFirst = rows[index - 1]?.type !== 'item';
      const isLast = rows[index + 1]?.type !== 'item';
      return (
        <View className={`px-2 ${isFirst ? 'pt-2' : 'pt-1'} ${isLast ? 'pb-2' : ''}`}>
          <RawBlockBase {...blockOf(item)} />
        </View>
      );
    },
    [rows, openerOf, axis],
  );
  return (
    <DayAxisProvider axis={axis}>
      {openHours.length > 0 && <FreeHours hours={openHours} onPress={showHour} />}
      <PageList
        ref={list}
        rows={rows}
        keyOf={keyOf}
        renderItem={renderItem}
        getItemType={typeOf}
        isHeading={isHeading}
        findStart={findStart}
        estimatedItemSize={60}
        placeKey="calendar-agenda"
        // The first items that arrive restart the list at the current time.
        listKey={`${origin} ${items.length > 0}`}
      />
    </DayAxisProvider>
  );
}
