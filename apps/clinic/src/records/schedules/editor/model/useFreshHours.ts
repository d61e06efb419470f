import { useLayoutEffect, useState } from 'react';
import { useForm } from 'react-final-form';
import { useFormValue } from '../../../../components/forms/fieldKit/useFormValue';
import { type ScheduleSubject, type SchedulesFormValues, subjectPrefix } from '../../week/scheduleWeek';
import { dirtySubjectIndexes } from '../../week/subjectIndexes';
import { findSubject, mergeFreshSubjects, textOfSubject } from './mergeFreshSubjects';

type Subjects = readonly ScheduleSubject[];

const ignore = () => {};

const isSameSubjects = (one: Subjects = [], other: Subjects = []) =>
  one.length === other.length &&
  one.every((subject, index) => {
    const match = other[index];
    return subject === match || (match && textOfSubject(subject) === textOfSubject(match));
  });

/** Which of the second list have other hours than in the first. */
const changedIn = (before: Subjects, after: Subjects) =>
  dirtySubjectIndexes({ subjects: [...before] }, { subjects: [...after] }).flatMap((index) => after[index] ?? []);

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
  const subjects: Subjects = useFormValue<Subjects>('subjects') ?? [];
  const fresh: Subjects = initialValues.subjects;
  /** What the edits of each subject began with. */
  const [begunWith, setBegunWith] = useState<Subjects>(() => form.getState().initialValues?.subjects ?? []);

  // Subjects that aren't shown have no fields; without this the form would be left without a question.
  useLayoutEffect(() => form.registerField('subjects', ignore, {}, { isEqual: isSameSubjects }), [form]);

  useLayoutEffect(() => {
    const state = form.getState();
    if (isLoading || state.initialValues?.subjects === fresh) return;
    const held: Subjects = state.values.subjects;
    const merged = mergeFreshSubjects(held, begunWith, fresh);
    const edited = changedIn(fresh, merged);
    setBegunWith(fresh.map((subject) => (findSubject(edited, subject) && findSubject(begunWith, subject)) ?? subject));
    form.batch(() => {
      form.initialize({ subjects: fresh });
      form.change('subjects', merged);
    });
  }, [form, fresh, isLoading, begunWith]);

  const changedByOthers = changedIn(begunWith, fresh);
  return {
    /** As the form holds them now. Take positions from here: the list of members can be a moment ahead. */
    subjects,
    /** Those edited here whose hours somebody else has changed since: saving replaces theirs. Null is the clinic. */
    changedMeanwhile: changedIn(fresh, subjects)
      .filter((subject) => findSubject(changedByOthers, subject))
      .map(({ memberId }) => memberId),
    /** Puts the stored hours in the place of the edited ones, as one step that can be undone. */
    takeStored: (memberId: string | null) => {
      const subject = findSubject(fresh, { memberId });
      const index = subjects.findIndex((held) => held.memberId === memberId);
      if (subject && index >= 0) form.change(subjectPrefix(index), { ...subject });
    },
  };
};
