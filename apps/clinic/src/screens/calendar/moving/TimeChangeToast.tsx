import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { isSameDay } from 'date-fns';
import { useEffect, useRef } from 'react';
import { showToast, toasts$ } from '#/components/toast';
import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { useLocale } from '#/library/locale/LocaleProvider';
import { type CalendarItemMeta, isAppointment } from '#/records/appointments/block/calendarItem';
import { conflictText } from '#/records/appointments/form/conflictText';
import { useAppointmentConflicts } from '#/records/appointments/scheduling/context/useAppointmentConflicts';
import { schedulingConfig$ } from '#/records/appointments/scheduling/preferences/schedulingConfig';
import type { RuleKind, SchedulingConflict } from '#/records/appointments/scheduling/schedulingContext';
import { startText } from '#/records/appointments/suggestions/startText';
import type { TimeChange, Times } from '#/records/schedules/timeChange';

type ReportedChange = {
  id: string;
  meta: CalendarItemMeta;
  part: TimeChange['part'];
  from: Times;
  to: Times;
  takeBack: () => void;
};

/** The last move or resize, until its toast is shown. */
const changes$ = observable<readonly ReportedChange[]>([]);
export const reportTimeChange = (change: ReportedChange) => changes$.set([change]);

const TOAST_ID = 'time-changed';
/** Long, since people notice an accidental drag late, and nothing else tells them. */
const SHOWN_MS = 12_000;
/** The toast waits this long for conflicts with the new time, and is updated if they come while it is shown. */
const LONGEST_WAIT_MS = 500;

const wordsOf = ({ type }: CalendarItemMeta) => {
  if (type === 'task') return { moved: 'نُقلت المهمة', changed: 'عُدّلت المهمة' };
  if (type === 'member-blocked') return { moved: 'نُقلت الفترة', changed: 'عُدّلت الفترة' };
  return { moved: 'نُقل الموعد', changed: 'عُدّل الموعد' };
};

/** The toast's text, as in "نُقل الموعد إلى ٢:٤٥ م"; with the day if that has changed. */
const changeText = (locale: LocaleFormatters, { meta, part, from, to }: ReportedChange) => {
  const { moved, changed } = wordsOf(meta);
  if (part !== 'all') return `${changed}: ${locale.formatTimeRange(to.startDate, to.endDate)}`;
  const mode = isSameDay(from.startDate, to.startDate) ? 'times' : 'datetimes';
  const start = startText(locale, { start: to.startDate.getTime(), mode });
  return `${moved} إلى ${start}`;
};

const CLOSING: readonly RuleKind[] = ['doctor_blocked', 'org_closure', 'outside_hours'];
const isClosing = ({ kind }: SchedulingConflict) => CLOSING.includes(kind);

/** The conflicts to show: closed time first, so that an occupied chair doesn't hide it, and one other. */
const worstOf = (conflicts: readonly SchedulingConflict[]) => [
  ...conflicts.filter(isClosing).slice(0, 1),
  ...conflicts.filter((conflict) => !isClosing(conflict) && conflict.kind !== 'past_time').slice(0, 1),
];

const slotOf = ({ id, meta, to }: ReportedChange) => ({
  id,
  startsAtISO: isAppointment(meta) ? to.startDate.toISOString() : null,
  durationMinutes: (to.endDate.getTime() - to.startDate.getTime()) / MINUTE_MS,
  ...(isAppointment(meta) && {
    patientId: meta.patient_profile_id,
    doctorId: meta.assigned_organization_member_id,
    chairId: meta.assigned_chair_id,
  }),
});

function ChangeReport({ change }: { change: ReportedChange }) {
  const locale = useLocale();
  // Leave out prayer times, which may have to be downloaded first.
  const considerations = { ...useValue(schedulingConfig$.considerations), prayerTimes: false };
  const { conflicts, isReady } = useAppointmentConflicts(slotOf(change), { considerations });
  const isJudged = isReady || !isAppointment(change.meta);
  const against = worstOf(conflicts).map((conflict) => conflictText(conflict, locale));
  const text = [changeText(locale, change), against.join(' ')].filter(Boolean).join('. ');
  const tone = against.length > 0 ? 'warning' : 'success';
  const told = useRef<ReportedChange>(undefined);
  useEffect(() => {
    const tell = () => {
      // Conflicts may come minutes later, during the first download: the change may have been undone by then.
      const isGone = told.current === change && !toasts$.peek().some(({ id }) => id === TOAST_ID);
      if (isGone) return changes$.set([]);
      told.current = change;
      showToast({
        id: TOAST_ID,
        text,
        tone,
        durationMs: SHOWN_MS,
        action: { label: 'تراجع', onPress: change.takeBack },
        testID: TOAST_ID,
      });
      if (isJudged) changes$.set([]);
    };
    const timer = setTimeout(tell, isJudged ? 0 : LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [change, text, tone, isJudged]);
  return null;
}

/** Shows a toast after a drag with the new time, its conflicts, and a button that undoes it. */
export function TimeChangeToast() {
  useEffect(() => () => changes$.set([]), []);
  return useValue(changes$).map((change) => (
    <ChangeReport
      key={`${change.id} ${change.to.startDate.getTime()} ${change.to.endDate.getTime()}`}
      change={change}
    />
  ));
}
