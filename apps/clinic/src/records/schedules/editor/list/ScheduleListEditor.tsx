import { getIn } from 'final-form';
import { useFormState } from 'react-final-form';
import { MINUTES_OF_DAY } from '#/components/calendar/dayTime';
import { EditableAccordion } from '#/components/EditableAccordion';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatClockTimeCached } from '#/library/locale/timeOfDayTexts';
import { periodsOf } from '#/records/schedules/week/daySegments';
import {
  DAY_LABELS,
  type DaySchedule,
  type ScheduleSubject,
  subjectPrefix,
} from '#/records/schedules/week/scheduleWeek';
import { readEnd } from '#/records/schedules/workPeriods';
import { DayEditorContent } from './DayEditorContent';
import { dayPath } from './dayPath';
import { dayStatusLabelsOf } from './dayStatusLabels';

type Props = {
  subjectIndex: number;
  /** The subject whose hours are shown: for a member who follows the clinic, that is the clinic. */
  displaySubjectIndex?: number;
  canEdit: boolean;
};

/** Keeps a period on one line, and its times in order from right to left, even with Western digits. */
const DASH = '\u00a0–\u2060\u200f\u00a0';
const MIDNIGHT = 'منتصف\u00a0الليل';

const useWriteHours = () => {
  const { clockFormatter } = useLocale();
  const write = (minute: number) =>
    // The times stand without "ص" and "م", so "12:00" would be read as noon.
    minute % MINUTES_OF_DAY === 0 ? MIDNIGHT : formatClockTimeCached(clockFormatter, minute);
  return ({ segments }: DaySchedule) =>
    periodsOf(segments)
      .map(({ start, end }) => ({ start, end: readEnd(end) }))
      .map(({ start, end }) => (end - start === MINUTES_OF_DAY ? 'طوال اليوم' : `${write(start)}${DASH}${write(end)}`))
      .join('، ') || '—';
};

/** A week as a list of its days, each of which can be opened and changed. */
export function ScheduleListEditor({ subjectIndex, displaySubjectIndex = subjectIndex, canEdit }: Props) {
  const subject = useFormValue<ScheduleSubject>(subjectPrefix(subjectIndex));
  const displayed = useFormValue<ScheduleSubject>(subjectPrefix(displaySubjectIndex));
  const { errors, submitFailed } = useFormState({ subscription: { errors: true, submitFailed: true } });
  const shownErrors = Object.keys(useFieldErrors());
  const writeHours = useWriteHours();
  if (!subject || !displayed) return null;
  const labels = dayStatusLabelsOf(subject);
  return (
    <EditableAccordion
      readOnly={!canEdit}
      sections={displayed.days.map((shown, dayIndex) => {
        const isClosed = shown.segments.length === 0;
        const path = dayPath(subjectIndex, dayIndex);
        const hasShownError = submitFailed || shownErrors.some((name) => name.startsWith(`${path}.`));
        const dayErrors = hasShownError ? getIn(errors ?? {}, path) : undefined;
        return {
          value: shown.day,
          title: DAY_LABELS[shown.day],
          titleClassName: isClosed ? 'text-typography-500' : undefined,
          summary: dayErrors?.status ?? (isClosed ? labels.closed : writeHours(shown)),
          summaryTextSize: 'sm',
          summaryTextClassName: isClosed ? 'text-typography-500' : 'font-num',
          hasError: dayErrors !== undefined,
          content: (
            <DayEditorContent
              subjectIndex={displaySubjectIndex}
              dayIndex={dayIndex}
              labels={labels}
              canEdit={canEdit}
            />
          ),
        };
      })}
    />
  );
}
