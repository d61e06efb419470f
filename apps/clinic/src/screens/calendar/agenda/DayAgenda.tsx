import { type Ref, useMemo } from 'react';
import type { CalendarPage } from '#/components/calendar/weekView.types';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { useDoctorsOfDay } from '../people/useDoctorsOfDay';
import { AgendaView, type AgendaViewHandle, type CalendarRevealRequest } from './AgendaView';

type Props = {
  page: CalendarPage<CalendarItemMeta>;
  filters: AppointmentFilters;
  /** Nothing is known of the day yet: the list would begin at a wrong hour. */
  isUnread: boolean;
  /** Before all is there, nobody is said to be free. */
  isWhole: boolean;
  revealRequest: CalendarRevealRequest | undefined;
  ref: Ref<AgendaViewHandle>;
};

/** One day of the calendar as a list, for where its doctors have no room side by side. */
export function DayAgenda({ page, filters, isUnread, isWhole, ...props }: Props) {
  const find = useDoctorsOfDay(filters);
  const doctorsOn = useMemo(
    () => (find && isWhole ? (column: number) => find(page, column) : undefined),
    [find, isWhole, page],
  );
  if (isUnread || !find) return null;
  return <AgendaView items={page.spans} originDate={page.axis.rangeStart} doctorsOn={doctorsOn} {...props} />;
}
