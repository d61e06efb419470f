import type { ScheduleSubject } from '../../week/scheduleWeek';

type Subjects = readonly ScheduleSubject[];

/** All that can be edited of it, unfinished periods too. */
export const textOfSubject = ({ followsClinic, days }: ScheduleSubject) =>
  JSON.stringify([
    followsClinic ?? null,
    days.map(({ status, segments }) => [status, segments.map(({ start, end }) => [start ?? null, end ?? null])]),
  ]);

export const findSubject = (subjects: Subjects, { memberId }: Pick<ScheduleSubject, 'memberId'>) =>
  subjects.find((subject) => subject.memberId === memberId);

/** What the form should hold: what was edited since `previous` stays as it is, all else is what is stored by now. */
export const mergeFreshSubjects = (current: Subjects, previous: Subjects, fresh: Subjects): ScheduleSubject[] =>
  fresh.map((subject) => {
    const held = findSubject(current, subject);
    const before = findSubject(previous, subject);
    const isEdited = held && (!before || textOfSubject(held) !== textOfSubject(before));
    return isEdited ? held : subject;
  });
