/*
 * Decides whether a question is asked by testing its conditions against the current answers. A
 * condition looks up the answer to the question it names, and its operator leads to a test for
 * presence, for equality or for numeric order. The results are joined by 'any' where that is set,
 * and otherwise all must hold.
 */
import type { Condition, QuestionnaireItem } from './questionnaire';
import { isAnswered, type ResponseValue, type ResponseValues } from './questionnaireResponse';

const isExpected = (condition: Condition, value: ResponseValue): boolean => {
  const { answerBoolean, answerString, answerInteger, answerDecimal, answerCoding, answerDate } = condition;
  // `??` passes over only null and undefined, so an expected false or 0 is kept. The comparison
  // below is strict: the answer '5' does not equal 5.
  const plain = answerBoolean ?? answerString ?? answerInteger ?? answerDecimal;
  if (plain !== undefined && plain !== null) return value === plain;
  // A choice may be held as a coding or as its bare code: { code: 'yes' } and 'yes' both match the
  // code 'yes'.
  if (answerCoding) return (typeof value === 'object' ? value?.code : value) === answerCoding.code;
  return Boolean(answerDate) && value === answerDate;
};

const COMPARISONS: Record<string, (value: number, expected: number) => boolean> = {
  '>': (value, expected) => value > expected,
  '<': (value, expected) => value < expected,
  '>=': (value, expected) => value >= expected,
  '<=': (value, expected) => value <= expected,
};

const holds = (condition: Condition, values: ResponseValues): boolean => {
  const value = values[condition.question];
  const { operator, answerInteger, answerDecimal } = condition;
  if (operator === 'exists') return isAnswered(value) === (condition.answerBoolean ?? true);
  if (operator === '=') return isExpected(condition, value);
  if (operator === '!=') return !isExpected(condition, value);
  const compare = COMPARISONS[operator];
  // A condition with an unknown operator counts as met, so it does not hide the question.
  if (!compare) return true;
  // Number('') is 0, so an empty text counts as less than 5, while a missing answer gives NaN.
  const number = typeof value === 'object' && value !== null ? Number.NaN : Number(value);
  // Without a number on either side, every comparison fails.
  return compare(number, answerInteger ?? answerDecimal ?? Number.NaN);
};

/** Whether a question is asked: its conditions hold for the answers so far. */
export const evaluateEnableWhen = (
  { enableWhen, enableBehavior }: Pick<QuestionnaireItem, 'enableWhen' | 'enableBehavior'>,
  values: ResponseValues,
): boolean => {
  if (!enableWhen?.length) return true;
  const isMet = (condition: Condition) => holds(condition, values);
  return enableBehavior === 'any' ? enableWhen.some(isMet) : enableWhen.every(isMet);
};
