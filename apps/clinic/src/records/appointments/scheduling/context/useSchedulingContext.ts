import { useValue } from '@legendapp/state/react';
import { useMemo } from 'react';
import type { BuildQuery } from '#/library/data/LiveQuery';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { isPrayerTimesEnabled$, resolvePrayerTimesEnabled } from '#/library/flags/featureFlags';
import { minute$, timeZone$ } from '#/library/locale/deviceLocale';
import { useOrganization } from '#/library/user/organizationContext';
import { useAreBookingsKnown } from '#/records/appointments/useAreBookingsKnown';
import { toSchedulingBlockedTime } from '#/records/schedules/blockedTimes';
import { dayAfter, dayBounds, localDayOf } from '#/records/schedules/openWindows';
import { useClinicPrayerTimes } from '#/records/schedules/prayerTimes/useClinicPrayerTimes';
import { useIsMemberSchedulesEnabled } from '#/records/schedules/week/useIsMemberSchedulesEnabled';
import { toWeeklyHours } from '#/records/schedules/weeklyHours';
import {
  createBuildClinicHoursQuery,
  externalCommitmentsQuery,
  inOrgMemberSchedulesQuery,
} from '#/records/schedules/workScheduleQueries';
import { resolveRuleConfig } from '../ruleConfig';
import { isConsidered, type SchedulingConsiderations } from '../schedulingConfig';
import type { RuleConfig, SchedulingContext } from '../schedulingContext';
import {
  buildMembershipsQuery,
  createBuildBlockedTimesQuery,
  createBuildBookedTimesQuery,
  createBuildChairsInClinicQuery,
  createBuildExternalEventsQuery,
} from './clinicQueries';
import { resolveTimeZone } from './resolveTimeZone';
import { sortBookedTimes, toExternalEvent } from './schedulingRows';

export type SchedulingContextRequest = {
  /** A moment on the first day that is needed; null while there is none. */
  anchorMs: number | null;
  /** The doctor's membership. */
  doctorId: string | null;
  daysAfter: number;
  ruleConfig?: RuleConfig;
  considerations?: Partial<SchedulingConsiderations>;
};

/** How many further days are read for a chosen time. One number for all who ask, so that they share the queries. */
export const DAYS_AFTER_CHOSEN = 2;

const BUFFER_MINUTES = 10;

const NONE: readonly never[] = [];

/** The rows of a query that is not always needed; undefined while they are on their way. */
const useRowsIf = <Row>(isNeeded: boolean, build: () => BuildQuery<Row>, name: string): readonly Row[] | undefined => {
  const { data } = useLiveQuery(isNeeded ? build() : skipToken, `scheduling:${name}`);
  return isNeeded ? data : NONE;
};

/** Returns the former object as long as the content is equal. */
const useContent = <Value extends object>(value: Value | undefined): Value | undefined => {
  const text = JSON.stringify(value);
  return useMemo(() => (text === undefined ? undefined : JSON.parse(text)), [text]);
};

/**
 * The data that decides whether a time is free, on the day of `anchorMs` and the days after it. It is live as long as
 * the caller is mounted, and stays the same object until something in it changes.
 */
export const useSchedulingContext = (
  request: SchedulingContextRequest,
): { ctx: SchedulingContext | null; timeZone: string } => {
  const { anchorMs, doctorId, daysAfter } = request;
  const considerations = useContent(request.considerations);
  const ruleConfig = useContent(request.ruleConfig);
  const { organizationId } = useOrganization();
  const timeZone = useValue(timeZone$) ?? resolveTimeZone();
  // Rounded down to the minute, so that an appointment booked for "now" is not in the past.
  const now = useValue(minute$);

  // No query runs before the bookings are known: its old rows would offer times that are taken by now.
  const isAsked = useAreBookingsKnown() && anchorMs !== null;
  const from = isAsked ? dayBounds(localDayOf(anchorMs, timeZone), timeZone).start : 0;
  const to = isAsked ? dayAfter(from, daysAfter, timeZone).end : 0;

  const memberships = useRowsIf(isAsked, () => buildMembershipsQuery, 'memberships');
  const booked = useRowsIf(isAsked, () => createBuildBookedTimesQuery(from, to), 'booked');
  const blocked = useRowsIf(isAsked, () => createBuildBlockedTimesQuery(organizationId, from, to), 'blocked');
  const clinicHours = useRowsIf(isAsked, () => createBuildClinicHoursQuery(organizationId), 'clinic-hours');
  const chairs = useRowsIf(isAsked, () => createBuildChairsInClinicQuery(organizationId), 'chairs');

  const hasMemberHours = useIsMemberSchedulesEnabled() && isAsked;
  const memberHours = useRowsIf(hasMemberHours, () => inOrgMemberSchedulesQuery(organizationId), 'member-hours');
  const userId = memberships?.find(({ id }) => id === doctorId)?.user_id ?? '';
  const commitments = useRowsIf(
    hasMemberHours && userId !== '',
    () => externalCommitmentsQuery(userId, organizationId),
    'commitments',
  );
  const hasEvents = isAsked && userId !== '' && isConsidered(considerations, 'externalEvents');
  const events = useRowsIf(hasEvents, () => createBuildExternalEventsQuery(userId, from, to), 'external-events');

  const arePrayersEnabled = resolvePrayerTimesEnabled(useValue(isPrayerTimesEnabled$));
  const hasPrayers = isAsked && arePrayersEnabled && isConsidered(considerations, 'prayerTimes');
  const { status, prayerBlocks } = useClinicPrayerTimes(hasPrayers);
  // Only what is on the device is waited for: a timetable's download may take long, or never succeed.
  const isWaitingForPrayers = hasPrayers && status === 'loading';

  const bookings = useMemo(
    () => booked && memberships && sortBookedTimes({ booked, memberships, organizationId, doctorId }),
    [booked, memberships, organizationId, doctorId],
  );
  const ctx = useMemo((): SchedulingContext | null => {
    if (!isAsked || !bookings || !blocked || !clinicHours || !chairs) return null;
    if (!memberHours || !commitments || !events || isWaitingForPrayers) return null;
    const { appointments, elsewhere } = bookings;
    return {
      appointments,
      blockedTimes: [
        ...blocked.map((row) => toSchedulingBlockedTime(row, timeZone)),
        ...(isConsidered(considerations, 'crossOrgCommitments') ? elsewhere : []),
      ],
      workSchedules: clinicHours.map(toWeeklyHours),
      memberWorkSchedules: memberHours.map((row) => ({ ...toWeeklyHours(row), memberId: row.member_id ?? '' })),
      doctorUserId: userId || null,
      externalCommitments: commitments.map((row) => ({ ...toWeeklyHours(row), userId: row.user_id ?? '' })),
      externalEvents: events.map((row) => toExternalEvent(row, timeZone)),
      chairs: chairs.map((row) => ({ archivedAt: row.archived_at })),
      bufferMinutes: BUFFER_MINUTES,
      timeZone,
      now,
      considerations,
      ruleConfig: resolveRuleConfig(ruleConfig),
      prayerBlocks: hasPrayers ? prayerBlocks : undefined,
    };
  }, [
    isAsked,
    bookings,
    blocked,
    clinicHours,
    chairs,
    memberHours,
    commitments,
    events,
    userId,
    timeZone,
    now,
    considerations,
    ruleConfig,
    hasPrayers,
    isWaitingForPrayers,
    prayerBlocks,
  ]);
  return { ctx, timeZone };
};
