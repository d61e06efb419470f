import { useLayoutEffect } from 'react';
import { useForm } from 'react-final-form';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { type ScheduleSubject, type SchedulesFormValues, subjectPrefix } from '#/records/schedules/week/scheduleWeek';
import { changedIn, findSubject, mergeFreshSubjects, textOfSubject } from './mergeFreshSubjects';

type Subjects = readonly ScheduleSubject[];

const NONE: Subjects = [];

const ignore = () => {};

const isSameSubjects = (one: Subjects = [], other: Subjects = []) =>
  one.length === other.length &&
  one.every((subject, index) => {
    const match = other[index];
    return subject === match || (match && textOfSubject(subject) === textOfSubject(match));
  });

/**
 * Takes over into the open form what is stored meanwhile, except for subjects that were edited in it. Call it only once
 * in a form.
 *
 *     const { subjects, changedMeanwhile, takeStored } = useFreshHours(model);
 */
export const useFreshHours = ({
  initialValues,
  isLoading,
}: {
  initialValues: SchedulesFormValues;
  isLoading: boolean;
}) => {
  const form = useForm();
  const subjects: Subjects = useFormValue<Subjects>('subjects') ?? NONE;
  const fresh: Subjects = initialValues.subjects;

  // Only registered fields count as edited, and subjects that aren't shown have none: leaving would lose their edits
  // unasked.
  useLayoutEffect(() => form.registerField('subjects', ignore, {}, { isEqual: isSameSubjects }), [form]);

  // After each render: once edits are undone, the subject takes over what is stored.
  useLayoutEffect(() => {
    if (isLoading) return;
    const { initialValues: before, values } = form.getState();
    const held: Subjects = values.subjects;
    const merged = mergeFreshSubjects(held, fresh);
    const isNew = before?.subjects !== fresh;
    if (!isNew && merged.every((subject, index) => subject === held[index])) return;
    form.batch(() => {
      if (isNew) form.initialize({ subjects: fresh });
      form.change('subjects', merged);
    });
  });

  return {
    /** The subjects as the form holds them. Take indexes from here: the list of members can be a moment ahead. */
    subjects,
    /** The subjects edited here whose hours a colleague has saved since: saving replaces theirs. Null is the clinic. */
    changedMeanwhile: changedIn(fresh, subjects)
      .filter((subject) => subject.begunWith !== findSubject(fresh, subject)?.begunWith)
      .map(({ memberId }) => memberId),
    /** Replaces the edited hours by the stored ones, as one step that can be undone. */
    takeStored: (memberId: string | null) => {
      const subject = findSubject(fresh, { memberId });
      const index = subjects.findIndex((held) => held.memberId === memberId);
      if (subject && index >= 0) form.change(subjectPrefix(index), subject);
    },
  };
};
