import { useCallback, useLayoutEffect, useMemo, useSyncExternalStore } from 'react';
import { useForm } from 'react-final-form';
import { SubmitOnEnter } from '#/components/forms/SubmitOnEnter';
import { useDrawnCount } from '#/components/lists/useDrawnCount';
import { useViewport } from '#/components/viewport';
import type { Questionnaire } from '../questionnaire/questionnaire';
import { findFaults, findShownItems } from './askedQuestions';
import { ItemList, ShownItemsContext } from './QuestionnaireItemRenderer';

const useShownItems = (questionnaire: Questionnaire): readonly string[] => {
  const form = useForm();
  const subscribe = useCallback((listener: () => void) => form.subscribe(listener, { values: true }), [form]);
  // As a string, so that an answer on which no other question depends causes no render.
  const read = () => JSON.stringify(findShownItems(questionnaire, form.getState().values));
  const shown = useSyncExternalStore(subscribe, read, read);
  return useMemo(() => JSON.parse(shown), [shown]);
};

/** Validates the form as a whole, not by its fields, since some questions may not be rendered yet. */
const useValidation = (questionnaire: Questionnaire, isOff: boolean) => {
  const form = useForm();
  useLayoutEffect(() => {
    if (isOff) return;
    form.setConfig('validate', (values) => findFaults(questionnaire, values));
    return () => form.setConfig('validate', undefined);
  }, [form, questionnaire, isOff]);
};

/** The estimated height of an item, in points. Questions are higher, but the read-only items above stand in columns. */
const ITEM = 64;

/** Enter in a single line must not submit the form: there are more questions below. */
const ignoreEnter = () => {};

type Props = {
  questionnaire: Questionnaire;
  /** Shows the answers as text, without fields. */
  readOnly?: boolean;
};

/** All questions of a questionnaire, inside a form that holds its answers. */
export function QuestionnaireItems({ questionnaire, readOnly = false }: Props) {
  useValidation(questionnaire, readOnly);
  const shown = useShownItems(questionnaire);
  // Rendering a hundred questions at once would delay the opening, and then the typing.
  const count = useDrawnCount(shown.length, Math.ceil(useViewport().height / ITEM));
  const drawn = useMemo(() => new Set(shown.slice(0, count)), [shown, count]);
  return (
    <ShownItemsContext value={drawn}>
      <SubmitOnEnter onSubmit={ignoreEnter}>
        <ItemList items={questionnaire.item ?? []} readOnly={readOnly} />
      </SubmitOnEnter>
    </ShownItemsContext>
  );
}
