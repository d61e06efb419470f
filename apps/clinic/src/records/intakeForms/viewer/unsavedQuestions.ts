import { readAnswers } from '../fields/askedQuestions';
import type { Questionnaire, QuestionnaireItem } from '../questionnaire/questionnaire';
import {
  buildResponseFromValues,
  extractResponseValues,
  type ResponseValues,
} from '../questionnaire/questionnaireResponse';

type Values = Record<'typed' | 'opened' | 'stored', ResponseValues>;

const questionsOf = (items: readonly QuestionnaireItem[] = []): QuestionnaireItem[] =>
  items.flatMap((item) => (item.type === 'group' ? questionsOf(item.item) : item));

/** The questions whose typed answers were not stored, without their groups and conditions. */
export const unsavedQuestions = (questionnaire: Questionnaire, { typed, opened, stored }: Values) => {
  // Compared as they are stored: a field may hold the same answer in another way.
  const [now, before, kept] = [typed, opened, stored].map((values) =>
    extractResponseValues(buildResponseFromValues(questionnaire, readAnswers(questionnaire, values))),
  ) as [ResponseValues, ResponseValues, ResponseValues];
  return questionsOf(questionnaire.item)
    .filter(({ linkId }) => now[linkId] !== before[linkId] && now[linkId] !== kept[linkId])
    .map(({ enableWhen, ...question }): QuestionnaireItem => question);
};
