/*
 * Derives what the blocks need to know about people from two sources and hands it down by context.
 * The live query of the clinic's members gives the user ids for the avatars; the spans give the
 * doctors in sight and today's visits, from which it follows whether arrivals are noted. Each
 * result is memoized, so it is worked out again only when its own source changes.
 */
import { useValue } from '@legendapp/state/react';
import { isSameDay, parseISO } from 'date-fns';
import { type ReactNode, useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { today$ } from '#/library/locale/deviceLocale';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildOrganizationMembersQuery } from '#/library/user/queries';
import { type CalendarItemSpan, isAppointment, ownerIdOf } from '#/records/appointments/block/calendarItem';
import { ArrivalsNotedContext } from '#/records/appointments/block/useVisitState';
import { areArrivalsNoted } from '#/records/appointments/visitStage';
import { BlockAvatarsProvider } from '#/records/team/BlockDoctorAvatar';

type Props = { spans: readonly CalendarItemSpan[]; children: ReactNode };

/** Provides the calendar's blocks with the members' avatars, and with whether the clinic records arrivals. */
export function CalendarFaces({ spans, children }: Props) {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildOrganizationMembersQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'organization:members');
  const people = useMemo(() => {
    // A member without a user id adds nothing, and both lists are empty until the query has data.
    // Those who have left are in both lists.
    const idsOf = (members: typeof data) => (members ?? []).flatMap(({ user_id }) => user_id ?? []);
    return { userIds: idsOf(data), leftUserIds: idsOf(data?.filter(({ disabled_at }) => disabled_at)) };
  }, [data]);
  // Tasks, absences and visits without an owner are dropped. A doctor with three visits is listed
  // three times.
  const doctorsInSight = useMemo(
    () => spans.flatMap(({ meta }) => (meta && isAppointment(meta) && ownerIdOf(meta)) || []),
    [spans],
  );
  const today = useValue(today$);
  const hasNotedArrivals = useMemo(() => {
    const visits = spans.flatMap(({ meta }) => (meta && isAppointment(meta) ? meta : []));
    // Only today's visits count. If the shown days don't include today, `areArrivalsNoted` gets an
    // empty list.
    return areArrivalsNoted(visits.filter(({ starts_at }) => starts_at && isSameDay(starts_at, parseISO(today))));
  }, [spans, today]);
  return (
    <BlockAvatarsProvider {...people} doctorsInSight={doctorsInSight}>
      <ArrivalsNotedContext value={hasNotedArrivals}>{children}</ArrivalsNotedContext>
    </BlockAvatarsProvider>
  );
}
