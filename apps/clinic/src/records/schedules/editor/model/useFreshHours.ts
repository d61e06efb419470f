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
 * Brings what is stored meanwhile into the open form, but for subjects that were edited in it. Stands in the form once.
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

  // Subjects that aren't shown have no fields; without this the form would be left without a question.
  useLayoutEffect(() => form.registerField('subjects', ignore, {}, { isEqual: isSameSubjects }), [form]);

  // At each drawing: what was edited and is undone counts as unedited again.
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
    /** As the form holds them now. Take positions from here: the list of members can be a moment ahead. */
    subjects,
    /** Those edited here whose hours somebody else has changed since: saving replaces theirs. Null is the clinic. */
    changedMeanwhile: changedIn(fresh, subjects)
      .filter((subject) => subject.begunWith !== findSubject(fresh, subject)?.begunWith)
      .map(({ memberId }) => memberId),
    /** Puts the stored hours in the place of the edited ones, as one step that can be undone. */
    takeStored: (memberId: string | null) => {
      const subject = findSubject(fresh, { memberId });
      const index = subjects.findIndex((held) => held.memberId === memberId);
      if (subject && index >= 0) form.change(subjectPrefix(index), subject);
    },
  };
};
