import type { RefObject } from 'react';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { readAnswers } from '../fields/askedQuestions';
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

/** Stores the answers of a questionnaire when its form is submitted. */
export const useQuestionnaireSubmit = ({ filledFormId, questionnaire, isFinalizing, onClose }: Options) => {
  const { db } = useSystem();
  return useSaveRecord<ResponseValues, ResponseValues>({
    save: async (values) => {
      if (!questionnaire) return null;
      const answers = buildResponseFromValues(questionnaire, readAnswers(questionnaire, values));
      const response = { ...answers, status: 'completed' as const };
      await saveFilledForm(db, { filledFormId, response, isFinal: isFinalizing.current });
      return values;
    },
    onClose: () => {
      if (!isFinalizing.current) onClose();
    },
    failures: { notStored: NOT_SAVED, incomplete: NOT_SAVED },
  });
};
