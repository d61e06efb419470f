import type { ScheduleSubject, SchedulesFormValues } from './scheduleWeek';
import { weekToRows } from './weekRows';

const indexesWhere = ({ subjects }: SchedulesFormValues, holds: (subject: ScheduleSubject) => boolean) =>
  subjects.flatMap((subject, index) => (holds(subject) ? [index] : []));

/** They are compared at every change, and hardly any of them has changed then. */
const signatures = new WeakMap<ScheduleSubject, string>();
const signatureOf = (subject: ScheduleSubject) => {
  const signature =
    signatures.get(subject) ??
    weekToRows(subject)
      .map(({ day_of_week, starts_at, ends_at }) => `${day_of_week}|${starts_at}|${ends_at}`)
      .join(';');
  signatures.set(subject, signature);
  return signature;
};

/** Whose hours differ from the stored ones. Whoever has left the clinic meanwhile doesn't count. */
export const dirtySubjectIndexes = (stored: SchedulesFormValues, current: SchedulesFormValues) =>
  indexesWhere(current, (subject) => {
    const before = stored.subjects.find(({ memberId }) => memberId === subject.memberId);
    return before !== undefined && signatureOf(subject) !== signatureOf(before);
  });

/** Members with hours of their own, but none on any day: stored, they would follow the clinic. */
export const emptyCustomMemberIndexes = (current: SchedulesFormValues) =>
  indexesWhere(
    current,
    (subject) => Boolean(subject.memberId) && !subject.followsClinic && weekToRows(subject).length === 0,
  );
