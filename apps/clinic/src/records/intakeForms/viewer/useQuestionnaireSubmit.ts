import type { RefObject } from 'react';
import type { FormOptions } from '#/components/forms/fieldKit/EnhancedForm';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { findUnanswered, readAnswers } from '../fields/askedQuestions';
import type { Questionnaire } from '../questionnaire/questionnaire';
import { buildResponseFromValues, type ResponseValues } from '../questionnaire/questionnaireResponse';
import { saveFilledForm } from './saveFilledForm';

const NOT_SAVED = 'تعذّر حفظ النموذج';

type Options = {
  filledFormId: string;
  /** None while the form can't be changed. */
  questionnaire: Questionnaire | undefined;
  /** Whether the form is finalised with its answers; it then stays open, to be read. */
  isFinalizing: RefObject<boolean>;
  onClose: () => void;
};

/** Stores the answers of a questionnaire when its form is submitted. Required questions hold up only finalising it. */
export const useQuestionnaireSubmit = ({ filledFormId, questionnaire, isFinalizing, onClose }: Options) => {
  const { db } = useSystem();
  const save = useSaveRecord<ResponseValues, ResponseValues>({
    save: async (values) => {
      if (!questionnaire) return null;
      const answers = buildResponseFromValues(questionnaire, readAnswers(questionnaire, values));
      const isWhole = Object.keys(findUnanswered(questionnaire, values)).length === 0;
      const response = { ...answers, status: isWhole ? ('completed' as const) : ('in-progress' as const) };
      await saveFilledForm(db, { filledFormId, response, isFinal: isFinalizing.current });
      return values;
    },
    onClose: () => {
      if (!isFinalizing.current) onClose();
    },
    failures: { notStored: NOT_SAVED, incomplete: NOT_SAVED },
  });
  const submit: FormOptions['onSubmit'] = (values, form) => {
    const unanswered = questionnaire && isFinalizing.current ? findUnanswered(questionnaire, values) : {};
    return Object.keys(unanswered).length > 0 ? unanswered : save(values, form);
  };
  return submit;
};
