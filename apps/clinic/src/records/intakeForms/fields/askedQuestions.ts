import { REQUIRED_ERROR, required } from '#/components/forms/validators';
import { evaluateEnableWhen } from '../questionnaire/evaluateEnableWhen';
import type { Questionnaire, QuestionnaireItem } from '../questionnaire/questionnaire';
import { isAnswered, type ResponseValue, type ResponseValues } from '../questionnaire/questionnaireResponse';
import { nameAnswer, readNamedAnswers } from './answerNames';

/**
 * What there is to see of a questionnaire at the moment, from top to bottom. A question that isn't asked any more keeps
 * its answer in the form, but that counts no longer: not for other questions' conditions, and not when it is saved.
 */
const judge = (questionnaire: Questionnaire, values: ResponseValues) => {
  const answers = readNamedAnswers(values);
  const judgeItem = (item: QuestionnaireItem, isParentAsked: boolean): QuestionnaireItem[] => {
    const { linkId, type, readOnly, item: children = [] } = item;
    const isAsked = isParentAsked && evaluateEnableWhen(item, answers);
    if (!isAsked) delete answers[linkId];
    const shownChildren = type === 'group' ? children.flatMap((child) => judgeItem(child, isAsked)) : [];
    // What is only told, as the patient's name, is left out where it isn't known.
    const isEmpty =
      type === 'group'
        ? children.length > shownChildren.length && !shownChildren.length
        : readOnly && !isAnswered(answers[linkId]);
    return isAsked && !isEmpty ? [item, ...shownChildren] : [];
  };
  return { shown: (questionnaire.item ?? []).flatMap((item) => judgeItem(item, true)), answers };
};

/** The `linkId`s of all that is shown, in their order. */
export const findShownItems = (questionnaire: Questionnaire, values: ResponseValues) =>
  judge(questionnaire, values).shown.map(({ linkId }) => linkId);

/** The answers of a form by `linkId`, as they are to be stored. */
export const readAnswers = (questionnaire: Questionnaire, values: ResponseValues): ResponseValues =>
  judge(questionnaire, values).answers;

export const NO_NUMBER_ERROR = 'تُكتب الإجابة رقمًا';
export const BROKEN_NUMBER_ERROR = 'تُكتب الإجابة عددًا صحيحًا بلا كسور';

const faultOf = ({ type, readOnly, required: isRequired }: QuestionnaireItem, answer: ResponseValue) => {
  if (type === 'group' || readOnly) return undefined;
  if (required(answer)) return isRequired ? REQUIRED_ERROR : undefined;
  if (type !== 'integer' && type !== 'decimal') return undefined;
  if (typeof answer !== 'number') return NO_NUMBER_ERROR;
  return type === 'decimal' || Number.isInteger(answer) ? undefined : BROKEN_NUMBER_ERROR;
};

/** What is wrong with the answers of a form, by their names in it. */
export const findFaults = (questionnaire: Questionnaire, values: ResponseValues): Record<string, string> => {
  const { shown, answers } = judge(questionnaire, values);
  const faults: Record<string, string> = {};
  for (const item of shown) {
    const fault = faultOf(item, answers[item.linkId]);
    if (fault) faults[nameAnswer(item.linkId)] = fault;
  }
  return faults;
};
