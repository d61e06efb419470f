/*
 * Keeps a `StartMemory` in step with the form and fills in suggestions without overwriting what
 * the user has set. Each change of the form's values passes through `followStart`; `apply` records
 * its own writes in the same memory first.
 */
import type { FormApi } from 'final-form';
import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { useForm } from 'react-final-form';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import type { AppointmentFormValues } from '../form/appointmentValues';
import { resolveSplitSuggest } from '../scheduling/autoSuggest';
import { chosenStartIn } from './chooseStart';
import { followStart, isStartUnfinished, openedWith, type Start, startIn } from './startMemory';

const read = (form: FormApi) => {
  const { values, initialValues } = form.getState();
  return { current: startIn(values), opened: startIn(initialValues) };
};

/** Tracks whether the start in the form is set by the user or by a suggestion. */
export const useStartMemory = () => {
  const form = useForm<AppointmentFormValues>();
  // The ref gives `apply` the latest memory at once, while the state below re-renders the
  // component.
  const memory = useRef(openedWith(startIn(form.getState().initialValues)));
  const [{ current, isDateSet, isTimeSet }, setKnown] = useState(memory.current);

  useLayoutEffect(
    () =>
      form.subscribe(
        () => {
          const { current, opened } = read(form);
          memory.current = followStart(memory.current, current, { opened, chosen: chosenStartIn(form) });
          setKnown(memory.current);
        },
        { values: true, initialValues: true },
      ),
    [form],
  );

  /** Writes a suggestion where the user has set nothing, and isn't about to: the next keys would end up behind it. */
  const apply = useCallback(
    (suggestion: Start) => {
      // Read from the ref, as `apply` is memoized on `form` alone and would otherwise see the
      // state of an old render.
      const { applied, current, isDateSet, isTimeSet, isChosen } = memory.current;
      if (isChosen || isStartUnfinished(form.getState().values)) return;
      const decision = resolveSplitSuggest({
        applied,
        current,
        suggestion,
        dateOverridden: isDateSet,
        timeOverridden: isTimeSet,
      });
      // A part that isn't applied keeps its current value. The memory is updated before `fillIn`,
      // so that the subscriber finds the new start already known; otherwise `followStart` would
      // take it for the user's.
      const next = { date: decision.applyDate ?? current.date, time: decision.applyTime ?? current.time };
      memory.current = { ...memory.current, applied: decision.record, current: next };
      fillIn(form, {
        ...(decision.applyDate && { starts_at_date: decision.applyDate }),
        ...(decision.applyTime && { starts_at_time: decision.applyTime }),
      });
    },
    [form],
  );
  // A start chosen in mode `times` counts its date as set: `date` is then that day, and `time` is
  // null.
  return { setByUser: { date: isDateSet ? current.date : null, time: isTimeSet ? current.time : null }, apply };
};
