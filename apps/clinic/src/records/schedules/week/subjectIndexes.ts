import type { ScheduleSubject, SchedulesFormValues } from './scheduleWeek';
import { weekToRows } from './weekRows';

const indexesWhere = ({ subjects }: SchedulesFormValues, holds: (subject: ScheduleSubject) => boolean) =>
  subjects.flatMap((subject, index) => (holds(subject) ? [index] : []));

/** A cache: all subjects are compared at every change, though hardly any of them has changed. */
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

/** The indexes of subjects whose hours differ from the stored ones, without members who have left the clinic since. */
export const dirtySubjectIndexes = (stored: SchedulesFormValues, current: SchedulesFormValues) =>
  indexesWhere(current, (subject) => {
    const before = stored.subjects.find(({ memberId }) => memberId === subject.memberId);
    return before !== undefined && signatureOf(subject) !== signatureOf(before);
  });

/**
 * The indexes of members with hours of their own, but none on any day: stored like that, they would follow the clinic.
 */
export const emptyCustomMemberIndexes = (current: SchedulesFormValues) =>
  indexesWhere(
    current,
    (subject) => Boolean(subject.memberId) && !subject.followsClinic && weekToRows(subject).length === 0,
  );
