import { evaluateEnableWhen } from '../questionnaire/evaluateEnableWhen';
import type { Questionnaire, QuestionnaireItem } from '../questionnaire/questionnaire';
import { isAnswered, type ResponseValues } from '../questionnaire/questionnaireResponse';
import { readNamedAnswers } from './answerNames';

/**
 * What there is to see of a questionnaire at the moment. A question that isn't asked any more keeps its answer in the
 * form, but that counts no longer: not for other questions' conditions, and not when the form is saved.
 */
const judge = (questionnaire: Questionnaire, values: ResponseValues) => {
  const answers = readNamedAnswers(values);
  const hidden: string[] = [];
  const judgeItem = (item: QuestionnaireItem, isParentAsked: boolean): boolean => {
    const { linkId, type, readOnly, item: children } = item;
    const isAsked = isParentAsked && evaluateEnableWhen(item, answers);
    if (!isAsked) delete answers[linkId];
    const shownChildren = (children ?? []).filter((child) => judgeItem(child, isAsked));
    // What is only told, as the patient's name, is left out where it isn't known.
    const isEmpty =
      type === 'group' ? children?.length && !shownChildren.length : readOnly && !isAnswered(answers[linkId]);
    const isShown = isAsked && !isEmpty;
    if (!isShown) hidden.push(linkId);
    return isShown;
  };
  for (const item of questionnaire.item ?? []) judgeItem(item, true);
  return { answers, hidden };
};

/** The `linkId`s of all that isn't shown. */
export const findHiddenItems = (questionnaire: Questionnaire, values: ResponseValues) =>
  judge(questionnaire, values).hidden;

/** The answers of a form by `linkId`, as they are to be stored. */
export const readAnswers = (questionnaire: Questionnaire, values: ResponseValues): ResponseValues =>
  judge(questionnaire, values).answers;
