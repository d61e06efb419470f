/*
 * Tests the logic behind the form without rendering it: which questions are shown and required,
 * what gets stored, and what a form starts with. Small questionnaires go through `findShownItems`,
 * `findUnanswered` and `readAnswers`, and stored responses are turned into form values and back.
 */
import { expect, it } from 'vitest';
import type { Questionnaire, QuestionnaireItem } from '../questionnaire/questionnaire';
import { createEmptyQuestionnaire } from '../questionnaire/questionnaire';
import {
  buildResponseFromValues,
  extractResponseValues,
  type ResponseValues,
} from '../questionnaire/questionnaireResponse';
import { findShownItems, findUnanswered, readAnswers } from './askedQuestions';
import { buildInitialValues } from './buildInitialValues';

const questionnaireOf = (...item: QuestionnaireItem[]): Questionnaire => ({
  resourceType: 'Questionnaire',
  status: 'active',
  title: 'استمارة',
  item,
});

const ifYes = (question: string) => ({ enableWhen: [{ question, operator: '=', answerBoolean: true }] }) as const;
/**
 * A chain: `allergy` opens `severe`, which opens the group around `drug`. So a no at the top has
 * to close everything below it, even if answers are left there.
 */
const allergy = questionnaireOf(
  { linkId: 'allergy', type: 'boolean', required: true },
  { linkId: 'severe', type: 'boolean', required: true, ...ifYes('allergy') },
  {
    linkId: 'more',
    type: 'group',
    ...ifYes('severe'),
    item: [{ linkId: 'drug', type: 'string', required: true }],
  },
);

// Each row has a name, the form's values, the shown items in order, and the required ones without
// an answer. In the last row `severe` is still true, but `evaluate` drops it once `allergy` is
// false.
it.each<[string, ResponseValues, string[], string[]]>([
  ['nothing was answered', {}, ['allergy'], ['allergy']],
  ['no is an answer', { allergy: false }, ['allergy'], []],
  ['blanks are none', { allergy: true, severe: true, drug: ' ' }, ['allergy', 'severe', 'more', 'drug'], ['drug']],
  ['a former answer counts no longer', { allergy: false, severe: true, drug: 'بنسلين' }, ['allergy'], []],
])('shows and requires only the questions whose conditions hold: %s', (_, values, shown, missing) => {
  expect(findShownItems(allergy, values)).toEqual(shown);
  expect(Object.keys(findUnanswered(allergy, values))).toEqual(missing);
});

it('stores no answer to a question that is no longer asked', () => {
  expect(readAnswers(allergy, { allergy: false, severe: true, drug: 'بنسلين' })).toEqual({ allergy: false });
});

it('prefills what is known of the patient, with the codes of the questionnaire, unless another answer is stored', () => {
  const questionnaire = createEmptyQuestionnaire('استمارة');
  const patient = { firstName: 'هبة', lastName: '', dateOfBirth: '1990-03-05', gender: 'f' };
  // The record's "f" becomes "female", and the empty last name is left out instead of being filled
  // in as an empty text.
  const known = { 'patient-date-of-birth': '1990-03-05', 'patient-gender': 'female' };
  expect(buildInitialValues(undefined, patient)).toEqual({ 'patient-first-name': 'هبة', ...known });
  // The stored name wins over the record's. The date and the gender are not in the response, so
  // they still come from the record.
  const response = buildResponseFromValues(questionnaire, { 'patient-first-name': 'هبة الله' });
  expect(buildInitialValues(response, patient)).toEqual({ 'patient-first-name': 'هبة الله', ...known });
  // With no answers, the read-only items are left out, and a group that loses all its children
  // goes with them.
  expect(findShownItems(questionnaire, {})).toEqual([]);
  expect(findShownItems(questionnaire, known)).toEqual(['patient-info', 'patient-date-of-birth', 'patient-gender']);
});

it('keeps answers to questions whose ids could be read as paths', () => {
  // The fourth already begins with the mark for renamed ids. It has to be encoded once more, as
  // "id:id%3A2", or it would be read back as "2".
  const linkIds = ['1', '1.1', 'a[0]', 'id:2', 'مرض.٣'];
  const questionnaire = questionnaireOf(...linkIds.map((linkId) => ({ linkId, type: 'string' })));
  const answers = Object.fromEntries(linkIds.map((linkId) => [linkId, `إلى ${linkId}`]));
  const values = buildInitialValues(buildResponseFromValues(questionnaire, answers));
  // No field name may be all digits or contain a dot or an opening bracket.
  expect(Object.keys(values).filter((name) => /^\d+$|[.[]/.test(name))).toEqual([]);
  expect(extractResponseValues(buildResponseFromValues(questionnaire, readAnswers(questionnaire, values)))).toEqual(
    answers,
  );
});
