import { useMemo } from 'react';
import type { WeekViewProps } from '#/components/calendar/weekView.types';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { doctorLanesOf } from './doctorLanes';
import { useDoctorsOfDay } from './useDoctorsOfDay';

type Pages = Pick<WeekViewProps<CalendarItemMeta>, 'page' | 'neighbours'>;
type Page = Pages['page'];

/** Adds a lane for each doctor to pages of a single day. Unchanged pages stay the same objects. */
export const useDoctorLanes = ({ page, neighbours }: Pages, filters: AppointmentFilters) => {
  const doctorsOn = useDoctorsOfDay(filters);
  const withLanes = useMemo(() => {
    const known = new WeakMap<Page, Page>();
    return (plain: Page) => {
      if (!doctorsOn || plain.axis.numColumns > 1) return plain;
      const found = known.get(plain) ?? { ...plain, lanes: doctorLanesOf(plain, doctorsOn(plain, 0)) };
      known.set(plain, found);
      return found;
    };
  }, [doctorsOn]);
  const shown = withLanes(page);
  const beside = useMemo(
    () =>
      neighbours && {
        previous: neighbours.previous && withLanes(neighbours.previous),
        next: neighbours.next && withLanes(neighbours.next),
      },
    [neighbours, withLanes],
  );
  // The pages beside it are read after the shown one is drawn. Until then, working hours tell which will have lanes.
  const lanesAt = (column: number, read: Page | undefined) => {
    const unread = { axis: page.axis, spans: [] };
    return read ? read.lanes : doctorsOn && doctorLanesOf(unread, doctorsOn(unread, column));
  };
  return {
    page: shown,
    neighbours: beside,
    /** Whether a single day, or one beside it, has lanes. */
    hasLanes: Boolean(shown.lanes ?? lanesAt(-1, beside?.previous) ?? lanesAt(1, beside?.next)),
    /** False while the doctors load: a single day would be drawn without its lanes. */
    isReady: doctorsOn !== null || page.axis.numColumns > 1,
  };
};
