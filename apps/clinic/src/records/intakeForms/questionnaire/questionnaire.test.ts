import { expect, it } from 'vitest';
import { evaluateEnableWhen } from './evaluateEnableWhen';
import { parseQuestionnaire } from './parseQuestionnaire';
import { type Condition, createEmptyQuestionnaire, type Questionnaire, type QuestionnaireItem } from './questionnaire';
import {
  buildResponseFromValues,
  createEmptyResponse,
  extractResponseValues,
  parseResponse,
  type ResponseValue,
} from './questionnaireResponse';
import { validateQuestionnaire } from './validateQuestionnaire';

const asking = (...item: QuestionnaireItem[]): Questionnaire => ({ ...createEmptyQuestionnaire('استمارة'), item });

it.each<[type: string, value: ResponseValue, stored: object | undefined, read?: ResponseValue]>([
  ['boolean', false, { valueBoolean: false }, false],
  ['boolean', 'نعم', { valueBoolean: true }, true],
  ['integer', 3, { valueInteger: 3 }, 3],
  ['integer', '12.7', { valueInteger: 12 }, 12],
  ['integer', 'لا أعرف', { valueInteger: null }],
  ['decimal', '3.5 cm', { valueDecimal: 3.5 }, 3.5],
  ['date', '1990-03-05', { valueDate: '1990-03-05' }, '1990-03-05'],
  ['dateTime', '2026-05-04T22:10:00.000Z', { valueDateTime: '2026-05-04T22:10:00.000Z' }, '2026-05-04T22:10:00.000Z'],
  ['text', 'سكّري', { valueString: 'سكّري' }, 'سكّري'],
  ['choice', { code: 'yes', display: 'نعم' }, { valueCoding: { code: 'yes', display: 'نعم' } }, 'yes'],
  ['open-choice', 'أسبرين', { valueCoding: { code: 'أسبرين' } }, 'أسبرين'],
  ['reference', 7, { valueString: '7' }, '7'],
  ['string', '', undefined],
  ['choice', null, undefined],
  // A group without questions in it is treated as a question.
  ['group', 'شيء', { valueString: 'شيء' }, 'شيء'],
])('stores an answer of the type "%s", %j', (type, value, stored, read) => {
  const question = { linkId: 'q', text: 'سؤال', type };
  const group = { linkId: 'g', text: '', type: 'group', item: [question] };
  const response = JSON.parse(JSON.stringify(buildResponseFromValues(asking(group), { q: value, g: 'لا شيء' })));
  expect(response.item).toEqual([
    { linkId: 'g', item: [{ linkId: 'q', text: 'سؤال', ...(stored && { answer: [stored] }) }] },
  ]);
  expect(extractResponseValues(response)).toEqual(read === undefined ? {} : { q: read });
});

it('creates an empty response with every question and no answer', () => {
  const { item, status } = createEmptyResponse(createEmptyQuestionnaire('استمارة'));
  expect(status).toBe('in-progress');
  expect(item).toMatchObject([{ linkId: 'patient-info', item: [{ text: 'الاسم الأول' }, {}, {}, {}, {}] }]);
  expect(extractResponseValues({ resourceType: 'QuestionnaireResponse', status, item })).toEqual({});
  expect(createEmptyResponse({ ...asking(), item: undefined }).item).toEqual([]);
});

it.each<[value: ResponseValue, condition: Omit<Condition, 'question'>, isAsked: boolean]>([
  ['', { operator: 'exists', answerBoolean: false }, true],
  [0, { operator: 'exists', answerBoolean: false }, false],
  [false, { operator: 'exists' }, true],
  [true, { operator: '=', answerBoolean: true }, true],
  [undefined, { operator: '=', answerBoolean: false }, false],
  ['5', { operator: '=', answerInteger: 5 }, false],
  ['نعم', { operator: '=', answerString: 'نعم' }, true],
  ['yes', { operator: '=', answerCoding: { code: 'yes' } }, true],
  [{ code: 'yes', display: 'نعم' }, { operator: '=', answerCoding: { code: 'yes' } }, true],
  ['2026-05-05', { operator: '=', answerDate: '2026-05-05' }, true],
  [undefined, { operator: '=' }, false],
  ['no', { operator: '!=', answerCoding: { code: 'yes' } }, true],
  ['7', { operator: '>', answerInteger: 5 }, true],
  [undefined, { operator: '>', answerInteger: 5 }, false],
  ['', { operator: '<', answerInteger: 5 }, true],
  ['كثير', { operator: '<', answerInteger: 5 }, false],
  [5, { operator: '>=', answerDecimal: 5 }, true],
  [5, { operator: '<=' }, false],
  ['شيء', { operator: 'like' as never, answerString: 'آخر' }, true],
])('after the answer %j, the condition %j lets a question be asked: %s', (value, condition, isAsked) => {
  expect(evaluateEnableWhen({ enableWhen: [{ question: 'q', ...condition }] }, { q: value })).toBe(isAsked);
});

it('asks when all conditions hold, or any where that is enough', () => {
  const enableWhen: Condition[] = [
    { question: 'a', operator: 'exists' },
    { question: 'b', operator: 'exists' },
  ];
  expect(evaluateEnableWhen({ enableWhen }, { a: 1 })).toBe(false);
  expect(evaluateEnableWhen({ enableWhen, enableBehavior: 'any' }, { a: 1 })).toBe(true);
  expect(evaluateEnableWhen({ enableWhen: [] }, {})).toBe(true);
});

it('reports the errors in a questionnaire', () => {
  expect(validateQuestionnaire(createEmptyQuestionnaire(''))).toEqual([]);
  expect(validateQuestionnaire({ ...asking(), resourceType: 'Patient' as never })).toEqual([
    { linkId: '', message: "resourceType must be 'Questionnaire'" },
    { linkId: '', message: 'Questionnaire must have at least one item' },
  ]);
  const faulty = asking(
    { linkId: '', type: 'group', item: [{ linkId: 'unseen', type: '' }] },
    { linkId: 'a', type: 'group', item: [{ linkId: 'a', type: 'choice' }] },
    { linkId: 'b', type: '', enableWhen: [{} as Condition] },
    { linkId: 'c', type: 'open-choice' },
  );
  expect(validateQuestionnaire(faulty)).toEqual([
    { linkId: '', message: 'Item is missing linkId' },
    { linkId: 'a', message: 'Duplicate linkId: a' },
    { linkId: 'a', message: 'Choice item must have at least one answerOption' },
    { linkId: 'b', message: 'Item is missing type' },
    { linkId: 'b', message: "enableWhen condition is missing 'question' (target linkId)" },
    { linkId: 'b', message: "enableWhen condition is missing 'operator'" },
  ]);
});

it('parses stored questionnaires, except damaged ones that nobody could fill in', () => {
  const questionnaire = asking({ linkId: 'q', type: 'choice' });
  expect(parseQuestionnaire(JSON.stringify(questionnaire))).toEqual(questionnaire);
  const damaged = asking({
    linkId: 'g',
    type: 'group',
    item: [{ linkId: 'q', type: 'choice', answerOption: [null as never] }],
  });
  for (const text of [
    null,
    '',
    '{',
    'null',
    '[]',
    '{"resourceType":"Questionnaire","item":[null]}',
    JSON.stringify(damaged),
  ])
    expect(parseQuestionnaire(text)).toBeUndefined();
});

it('returns nothing for stored answers that cannot be read', () => {
  const response = createEmptyResponse(createEmptyQuestionnaire('استمارة'));
  expect(parseResponse(JSON.stringify(response))).toEqual(response);
  for (const text of [null, '{', 'null', '{"item":{}}', '{"item":[null]}']) expect(parseResponse(text)).toBeUndefined();
});
