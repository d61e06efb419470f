import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { useForm } from 'react-final-form';
import type { Questionnaire } from '../questionnaire/questionnaire';
import { findHiddenItems } from './askedQuestions';
import { HiddenItemsContext, ItemList } from './QuestionnaireItemRenderer';

const useHiddenItems = (questionnaire: Questionnaire): ReadonlySet<string> => {
  const form = useForm();
  const subscribe = useCallback((listener: () => void) => form.subscribe(listener, { values: true }), [form]);
  // As a text, so that an answer that changes nothing here draws nothing.
  const read = () => JSON.stringify(findHiddenItems(questionnaire, form.getState().values));
  const hidden = useSyncExternalStore(subscribe, read, read);
  return useMemo(() => new Set<string>(JSON.parse(hidden)), [hidden]);
};

type Props = {
  questionnaire: Questionnaire;
  /** Shows the answers, without boxes. */
  readOnly?: boolean;
};

/** All questions of a questionnaire, inside a form that holds its answers. */
export const QuestionnaireItems = ({ questionnaire, readOnly = false }: Props) => (
  <HiddenItemsContext value={useHiddenItems(questionnaire)}>
    <ItemList items={questionnaire.item ?? []} readOnly={readOnly} />
  </HiddenItemsContext>
);
