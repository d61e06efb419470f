import { type Ref, useMemo } from 'react';
import type { CalendarPage } from '#/components/calendar/weekView.types';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { useDoctorsOfDay } from '../people/useDoctorsOfDay';
import { AgendaView, type AgendaViewHandle, type CalendarRevealRequest } from './AgendaView';

type Props = {
  page: CalendarPage<CalendarItemMeta>;
  filters: AppointmentFilters;
  /** Whether the day's items haven't loaded yet: the list would open at a wrong hour. */
  isUnread: boolean;
  /** Whether all items have loaded. Until then the list shows no free doctors. */
  isWhole: boolean;
  revealRequest: CalendarRevealRequest | undefined;
  ref: Ref<AgendaViewHandle>;
};

/** One day of the calendar as a list, for windows in which its doctors have no room side by side. */
export function DayAgenda({ page, filters, isUnread, isWhole, ...props }: Props) {
  const find = useDoctorsOfDay(filters);
  const doctorsOn = useMemo(
    () => (find && isWhole ? (column: number) => find(page, column) : undefined),
    [find, isWhole, page],
  );
  if (isUnread || !find) return null;
  return <AgendaView items={page.spans} originDate={page.axis.rangeStart} doctorsOn={doctorsOn} {...props} />;
}
