import type { ScheduleSubject } from '#/records/schedules/week/scheduleWeek';
import { dirtySubjectIndexes } from '#/records/schedules/week/subjectIndexes';

type Subjects = readonly ScheduleSubject[];

/** A text by which the editable content of two subjects is compared, including unfinished periods. */
export const textOfSubject = ({ followsClinic, days }: ScheduleSubject) =>
  JSON.stringify([
    followsClinic ?? null,
    days.map(({ status, segments }) => [status, segments.map(({ start, end }) => [start ?? null, end ?? null])]),
  ]);

export const findSubject = (subjects: Subjects, { memberId }: Pick<ScheduleSubject, 'memberId'>) =>
  subjects.find((subject) => subject.memberId === memberId);

/** The subjects of `after` whose hours differ from those in `before`. */
export const changedIn = (before: Subjects, after: Subjects) =>
  dirtySubjectIndexes({ subjects: [...before] }, { subjects: [...after] }).flatMap((index) => after[index] ?? []);

/** A merge for the open form: edited weeks stay as they are, all others are replaced by the stored ones. */
export const mergeFreshSubjects = (current: Subjects, fresh: Subjects): ScheduleSubject[] =>
  fresh.map((subject) => {
    const held = findSubject(current, subject);
    if (!held || held.begunWith === subject.begunWith) return held ?? subject;
    if (textOfSubject(held) === held.begunWith) return subject;
    // If the stored hours are now the edited ones, as after a save, further edits are compared with them.
    return changedIn([subject], [held]).length > 0 ? held : { ...held, begunWith: subject.begunWith };
  });
