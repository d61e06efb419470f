import type { FormApi } from 'final-form';
import { useLayoutEffect, useState } from 'react';
import { useForm } from 'react-final-form';
import { pause } from '#/utils/pause';

type Warning = { text: string; since: number; isPending: boolean };

const warningsOf = new WeakMap<object, Set<Warning>>();

/**
 * Registers a warning that doesn't keep the form from being saved: Enter only saves once the user may have seen it.
 * `isPending` is true while the latest input is still being checked.
 */
export const useFormWarning = (text: string, isPending = false) => {
  const form = useForm();
  const [warning] = useState<Warning>(() => ({ text: '', since: 0, isPending: false }));
  useLayoutEffect(() => {
    const warnings = warningsOf.get(form) ?? new Set();
    warningsOf.set(form, warnings.add(warning));
    return () => {
      warnings.delete(warning);
    };
  }, [form, warning]);
  useLayoutEffect(() => {
    if (text !== warning.text) warning.since = Date.now();
    Object.assign(warning, { text, isPending });
  }, [warning, text, isPending]);
};

/** A warning that has been shown for less was hardly read. */
const UNSEEN_MS = 1000;
/** The longest time that Enter waits for a pending check. */
const PATIENCE_MS = 2000;
const STEP_MS = 20;

/** Whether Enter would save over a warning that has only just appeared, perhaps by what the same key press entered. */
export const hasUnseenWarning = async (form: FormApi): Promise<boolean> => {
  const warnings = warningsOf.get(form);
  if (!warnings?.size) return false;
  const pressedAt = Date.now();
  let waited = 0;
  do {
    await pause(STEP_MS);
    waited += STEP_MS;
  } while (waited < PATIENCE_MS && [...warnings].some(({ isPending }) => isPending));
  // An empty set means that the form was closed meanwhile.
  return warnings.size === 0 || [...warnings].some(({ text, since }) => text !== '' && since > pressedAt - UNSEEN_MS);
};
