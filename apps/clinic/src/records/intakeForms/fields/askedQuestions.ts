import { REQUIRED_ERROR, required } from '#/components/forms/validators';
import { evaluateEnableWhen } from '../questionnaire/evaluateEnableWhen';
import type { Questionnaire, QuestionnaireItem } from '../questionnaire/questionnaire';
import { isAnswered, type ResponseValue, type ResponseValues } from '../questionnaire/questionnaireResponse';
import { nameAnswer, readNamedAnswers } from './answerNames';

/**
 * Evaluates the conditions of a questionnaire. Returns the items that are shown, from top to bottom, and the answers
 * that count. A question that is no longer asked keeps its answer in the form, but neither other questions' conditions
 * nor saving take it into account.
 */
const evaluate = (questionnaire: Questionnaire, values: ResponseValues) => {
  const answers = readNamedAnswers(values);
  const evaluateItem = (item: QuestionnaireItem, isParentAsked: boolean): QuestionnaireItem[] => {
    const { linkId, type, readOnly, item: children = [] } = item;
    const isAsked = isParentAsked && evaluateEnableWhen(item, answers);
    if (!isAsked) delete answers[linkId];
    const shownChildren = type === 'group' ? children.flatMap((child) => evaluateItem(child, isAsked)) : [];
    // Read-only items, such as the patient's name, are left out where they are unknown.
    const isEmpty =
      type === 'group'
        ? children.length > shownChildren.length && !shownChildren.length
        : readOnly && !isAnswered(answers[linkId]);
    return isAsked && !isEmpty ? [item, ...shownChildren] : [];
  };
  return { shown: (questionnaire.item ?? []).flatMap((item) => evaluateItem(item, true)), answers };
};

/** The `linkId`s of all items that are shown, in their order. */
export const findShownItems = (questionnaire: Questionnaire, values: ResponseValues) =>
  evaluate(questionnaire, values).shown.map(({ linkId }) => linkId);

/** The answers of a form by `linkId`, as they are to be stored. */
export const readAnswers = (questionnaire: Questionnaire, values: ResponseValues): ResponseValues =>
  evaluate(questionnaire, values).answers;

export const NO_NUMBER_ERROR = 'تُكتب الإجابة رقمًا';
export const BROKEN_NUMBER_ERROR = 'تُكتب الإجابة عددًا صحيحًا بلا كسور';

const errorOf = ({ type }: QuestionnaireItem, answer: ResponseValue) => {
  if (type !== 'integer' && type !== 'decimal') return undefined;
  if (typeof answer !== 'number') return NO_NUMBER_ERROR;
  return type === 'decimal' || Number.isInteger(answer) ? undefined : BROKEN_NUMBER_ERROR;
};

type Faults = Record<string, string>;

/** By the names of their fields, since that is how a form takes errors. */
const collect = (
  questionnaire: Questionnaire,
  values: ResponseValues,
  faultOf: (item: QuestionnaireItem, answer: ResponseValue) => string | undefined,
): Faults => {
  const { shown, answers } = evaluate(questionnaire, values);
  return Object.fromEntries(
    shown.flatMap((item) => {
      const isQuestion = item.type !== 'group' && !item.readOnly;
      const fault = isQuestion && faultOf(item, answers[item.linkId]);
      return fault ? [[nameAnswer(item.linkId), fault]] : [];
    }),
  );
};

/** The answers that can't be stored. */
export const findFaults = (questionnaire: Questionnaire, values: ResponseValues): Faults =>
  collect(questionnaire, values, (item, answer) => (required(answer) ? undefined : errorOf(item, answer)));

/** The required questions without an answer. They hold up finalising the form, but not saving it. */
export const findUnanswered = (questionnaire: Questionnaire, values: ResponseValues): Faults =>
  collect(questionnaire, values, (item, answer) => (item.required && required(answer) ? REQUIRED_ERROR : undefined));
