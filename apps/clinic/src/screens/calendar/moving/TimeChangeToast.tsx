import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { isSameDay } from 'date-fns';
import { useEffect } from 'react';
import { showToast } from '#/components/toast';
import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { useLocale } from '#/library/locale/LocaleProvider';
import { type CalendarItemMeta, isAppointment } from '#/records/appointments/block/calendarItem';
import { conflictText } from '#/records/appointments/form/conflictText';
import { useAppointmentConflicts } from '#/records/appointments/scheduling/context/useAppointmentConflicts';
import { schedulingConfig$ } from '#/records/appointments/scheduling/preferences/schedulingConfig';
import type { RuleKind, SchedulingConflict } from '#/records/appointments/scheduling/schedulingContext';
import { startText } from '#/records/appointments/suggestions/startText';
import type { TimeChange, Times } from '#/records/schedules/timeChange';

type ToldChange = {
  id: string;
  meta: CalendarItemMeta;
  part: TimeChange['part'];
  from: Times;
  to: Times;
  takeBack: () => void;
};

/** What a hand has just moved in the calendar, until that is told. */
const changes$ = observable<readonly ToldChange[]>([]);
export const tellTimeChange = (change: ToldChange) => changes$.set([change]);

/** A slip of the hand is seen late: nothing else tells of it. */
const SHOWN_MS = 12_000;
/** What speaks against the new time comes a little later on a busy device. */
const LONGEST_WAIT_MS = 500;

const wordsOf = ({ type }: CalendarItemMeta) => {
  if (type === 'task') return { moved: 'نُقلت المهمة', changed: 'عُدّلت المهمة' };
  if (type === 'member-blocked') return { moved: 'نُقلت الفترة', changed: 'عُدّلت الفترة' };
  return { moved: 'نُقل الموعد', changed: 'عُدّل الموعد' };
};

/** "نُقل الموعد إلى ٢:٤٥ م", with the day if it is another one. */
const changeText = (locale: LocaleFormatters, { meta, part, from, to }: ToldChange) => {
  const { moved, changed } = wordsOf(meta);
  if (part !== 'all') return `${changed}: ${locale.formatTimeRange(to.startDate, to.endDate)}`;
  const mode = isSameDay(from.startDate, to.startDate) ? 'times' : 'datetimes';
  const start = startText(locale, { start: to.startDate.getTime(), mode, currentYear: new Date().getFullYear() });
  return `${moved} إلى ${start}`;
};

const CLOSING: readonly RuleKind[] = ['doctor_blocked', 'org_closure', 'outside_hours'];
const isClosing = ({ kind }: SchedulingConflict) => CLOSING.includes(kind);

/** That nobody is there comes first: a chair that is taken as well must not hide it. */
const worstOf = (conflicts: readonly SchedulingConflict[]) => [
  ...conflicts.filter(isClosing).slice(0, 1),
  ...conflicts.filter((conflict) => !isClosing(conflict) && conflict.kind !== 'past_time').slice(0, 1),
];

const slotOf = ({ id, meta, to }: ToldChange) => ({
  id,
  startsAtISO: isAppointment(meta) ? to.startDate.toISOString() : null,
  durationMinutes: (to.endDate.getTime() - to.startDate.getTime()) / MINUTE_MS,
  ...(isAppointment(meta) && {
    patientId: meta.patient_profile_id,
    doctorId: meta.assigned_organization_member_id,
    chairId: meta.assigned_chair_id,
  }),
});

function Telling({ change }: { change: ToldChange }) {
  const locale = useLocale();
  // Prayer times may have to be fetched first.
  const considerations = { ...useValue(schedulingConfig$.considerations), prayerTimes: false };
  const { conflicts, isReady } = useAppointmentConflicts(slotOf(change), { considerations });
  const isJudged = isReady || !isAppointment(change.meta);
  const against = worstOf(conflicts).map((conflict) => conflictText(conflict, locale));
  const text = [changeText(locale, change), against.join(' ')].filter(Boolean).join('. ');
  const tone = against.length > 0 ? 'warning' : 'success';
  useEffect(() => {
    const tell = () => {
      showToast({
        id: 'time-changed',
        text,
        tone,
        durationMs: SHOWN_MS,
        action: { label: 'تراجع', onPress: change.takeBack },
        testID: 'time-changed',
      });
      if (isJudged) changes$.set([]);
    };
    const timer = setTimeout(tell, isJudged ? 0 : LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [change, text, tone, isJudged]);
  return null;
}

/** Says what was moved to when, and what speaks against it; and takes it back. */
export function TimeChangeToast() {
  useEffect(() => () => changes$.set([]), []);
  return useValue(changes$).map((change) => (
    <Telling key={`${change.id} ${change.to.startDate.getTime()} ${change.to.endDate.getTime()}`} change={change} />
  ));
}
