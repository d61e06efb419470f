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
  // As a text, so that an answer on which nothing else depends draws nothing.
  const read = () => JSON.stringify(findShownItems(questionnaire, form.getState().values));
  const shown = useSyncExternalStore(subscribe, read, read);
  return useMemo(() => JSON.parse(shown), [shown]);
};

/** The form's, not the fields': also what isn't drawn yet must be right. */
const useValidation = (questionnaire: Questionnaire, isOff: boolean) => {
  const form = useForm();
  useLayoutEffect(() => {
    if (isOff) return;
    form.setConfig('validate', (values) => findFaults(questionnaire, values));
    return () => form.setConfig('validate', undefined);
  }, [form, questionnaire, isOff]);
};

/** In points. A question takes half as much again, but what is told above the questions stands in columns. */
const ITEM = 64;

/** Whoever ends the first line with Enter isn't done with the questions below it. */
const goOn = () => {};

type Props = {
  questionnaire: Questionnaire;
  /** Shows the answers, without boxes. */
  readOnly?: boolean;
};

/** All questions of a questionnaire, inside a form that holds its answers. */
export function QuestionnaireItems({ questionnaire, readOnly = false }: Props) {
  useValidation(questionnaire, readOnly);
  const shown = useShownItems(questionnaire);
  // A hundred questions would hold up the opening, and then the typing.
  const count = useDrawnCount(shown.length, Math.ceil(useViewport().height / ITEM));
  const drawn = useMemo(() => new Set(shown.slice(0, count)), [shown, count]);
  return (
    <ShownItemsContext value={drawn}>
      <SubmitOnEnter onSubmit={goOn}>
        <ItemList items={questionnaire.item ?? []} readOnly={readOnly} />
      </SubmitOnEnter>
    </ShownItemsContext>
  );
}
