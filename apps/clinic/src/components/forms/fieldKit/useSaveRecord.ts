import { FORM_ERROR, type FormApi } from 'final-form';
import { useRef } from 'react';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import type { FormValues } from './EnhancedForm';

type Options<Values, Saved extends Values> = {
  /** Stores what differs from `opened`, the values with which the form was opened. Null if the user cancels. */
  save: (values: Values, opened: Values) => Promise<Saved | null>;
  /** Called and waited for after the record was stored. */
  onSave?: (saved: Saved) => unknown;
  onClose: () => void;
  /** The beginning of the error: if the record was not stored, and if it was but `onSave` failed. */
  failures: { notStored: string; incomplete: string };
  /** Names the logger. */
  scope?: string;
};

/**
 * The `onSubmit` of a form for one record. The form closes once all is done, and stays open with the reason otherwise.
 * If only `onSave` failed, another attempt doesn't create a second record.
 *
 * Two people may edit one record at the same time. So `save` is told what the form was opened with, and its writer
 * writes only what differs from that; `saveLinks` does it for labels and teeth. What both of them add, the server keeps
 * once if the table says so (`oneFor` in `tables.ts`). Where it can't tell, both devices give the row the same id
 * (`stableUuid`).
 */
export const useSaveRecord = <Values extends object, Saved extends Values>({
  save,
  onSave,
  onClose,
  failures,
  scope = 'useSaveRecord',
}: Options<Values, Saved>) => {
  const stored = useRef<{ form: FormApi<FormValues>; values: Saved }>(undefined);
  return async (typed: FormValues, form: FormApi<FormValues>) => {
    const earlier = stored.current?.form === form ? stored.current.values : undefined;
    let isStored = false;
    try {
      const values = await save(typed as Values, earlier ?? (form.getState().initialValues as Values));
      if (!values) return undefined;
      stored.current = { form, values };
      isStored = true;
      await onSave?.(values);
    } catch (error) {
      createLogger(scope).error(isStored ? 'What follows a saved record failed' : 'A record was not saved', error);
      return { [FORM_ERROR]: explainFailure(error, isStored ? failures.incomplete : failures.notStored) };
    }
    onClose();
    return undefined;
  };
};
