/*
 * Checks what becomes of questions, and of the conditions between them, when an edited template is
 * built into a questionnaire. The first test starts from questions made by hand. The others send
 * one stored questionnaire through `extractEditableItems`, change a single question and build
 * again, so they cover both functions as a pair.
 */
import { expect, it } from 'vitest';
import { createEmptyQuestionnaire, type Questionnaire, type QuestionnaireItem } from '../questionnaire/questionnaire';
import { buildQuestionnaire } from './buildQuestionnaire';
import type { EditableItem } from './EditableItem';
import { extractEditableItems } from './extractEditableItems';

const [PATIENT_INFO] = createEmptyQuestionnaire('').item ?? [];

const question = (linkId: string, more: Partial<EditableItem> = {}): EditableItem => ({
  linkId,
  text: linkId,
  type: 'string',
  required: false,
  options: [],
  ...more,
});
const option = (display: string, code = '') => ({ code, display });
const coding = (code: string, display = code) => ({ valueCoding: { code, display } });

// Compared as text, so that the order of keys and the absence of empty ones count too. `Penicillin
// G` has no code and gets `penicillin-g`, one hyphen for both spaces, while `p` is kept. Blank
// options vanish: q-3 is left with an empty list, but q-4, which had no options at all, gets no
// `answerOption`.
it('stores questions that were made in the editor', () => {
  const options = [option('Penicillin  G'), option('  '), option('بنسلين', 'p')];
  const built = buildQuestionnaire('استمارة', [
    question('q-1', { required: true, options }),
    question('q-2', { type: 'choice', options }),
    question('q-3', { type: 'open-choice', options: [option(' ')] }),
    question('q-4', { type: 'choice' }),
  ]);
  expect(JSON.stringify(built)).toBe(
    JSON.stringify({
      resourceType: 'Questionnaire',
      status: 'active',
      title: 'استمارة',
      item: [
        PATIENT_INFO,
        { linkId: 'q-1', text: 'q-1', type: 'string', required: true },
        {
          linkId: 'q-2',
          text: 'q-2',
          type: 'choice',
          answerOption: [coding('penicillin-g', 'Penicillin  G'), coding('p', 'بنسلين')],
        },
        { linkId: 'q-3', text: 'q-3', type: 'open-choice', answerOption: [] },
        { linkId: 'q-4', text: 'q-4', type: 'choice' },
      ],
    }),
  );
});

const yes = { operator: '=', answerBoolean: true } as const;
/**
 * Conditions cross levels here: `details` depends on a top-level question and on a patient field,
 * `dose` inside the group on an option of `drug`, and `since` on the nested `dose`.
 */
const STORED: QuestionnaireItem[] = [
  { linkId: 'allergy', text: 'حساسية؟', type: 'boolean', required: true },
  { linkId: 'drug', text: 'دواء', type: 'choice', answerOption: [coding('aspirin'), { valueString: 'sulfa' }] },
  {
    linkId: 'details',
    text: 'تفاصيل',
    type: 'group',
    readOnly: true,
    enableWhen: [
      { question: 'allergy', ...yes },
      { question: 'patient-gender', operator: '=', answerCoding: { code: 'female' } },
    ],
    enableBehavior: 'any',
    item: [
      {
        linkId: 'dose',
        text: 'الجرعة',
        type: 'integer',
        enableWhen: [{ question: 'drug', operator: '=', answerCoding: coding('aspirin').valueCoding }],
      },
    ],
  },
  { linkId: 'since', type: 'date', enableWhen: [{ question: 'dose', operator: '>', answerInteger: 2 }] },
];
const stored: Questionnaire = { ...createEmptyQuestionnaire('قديم'), item: [PATIENT_INFO as never, ...STORED] };

/** The questions after an edit, without those about the patient. */
const saveEdited = (edit: (items: EditableItem[]) => EditableItem[]) =>
  buildQuestionnaire('جديد', edit(extractEditableItems(stored))).item?.slice(1);
/**
 * Changes one top-level question; `dose` can't be reached this way, as it exists only inside the
 * stored group.
 */
const change = (linkId: string, changes: Partial<EditableItem>) => (items: EditableItem[]) =>
  items.map((item) => (item.linkId === linkId ? { ...item, ...changes } : item));

it('keeps what the editor doesn’t show', () => {
  const [allergy, , details, since] = STORED;
  // Unticking `required` removes the key. The bare text `sulfa` comes back as a coding, and
  // `since`, stored without a text, gets an empty one. The group returns whole, with its nested
  // question and all conditions.
  expect(saveEdited(change('allergy', { text: 'هل لديك حساسية؟', required: false }))).toEqual([
    { linkId: allergy?.linkId, type: 'boolean', text: 'هل لديك حساسية؟' },
    { ...STORED[1], answerOption: [coding('aspirin'), coding('sulfa')] },
    details,
    { ...since, text: '' },
  ]);
});

// Each row gives the number of conditions left per question. Turning `details` into a text removes
// `dose` with it, so `since` loses its condition and `dose` isn't listed. The option `Aspirin`,
// written anew, yields the code `aspirin` again, so the condition on it still can hold.
it.each<[what: string, edit: (items: EditableItem[]) => EditableItem[], conditions: object]>([
  [
    'with a deleted question',
    (items) => items.filter(({ linkId }) => linkId !== 'drug'),
    { details: 2, dose: 0, since: 1 },
  ],
  ['with a group and its questions', change('details', { type: 'text' }), { details: 2, since: 0 }],
  ['with answers of another kind', change('allergy', { type: 'string' }), { details: 1, dose: 1, since: 1 }],
  ['with a deleted option', change('drug', { options: [option('sulfa')] }), { details: 2, dose: 0, since: 1 }],
  [
    'not with an option that was written anew',
    change('drug', { options: [option('Aspirin')] }),
    { details: 2, dose: 1, since: 1 },
  ],
  ['not with a similar type of answer', change('drug', { type: 'open-choice' }), { details: 2, dose: 1, since: 1 }],
])('drops conditions %s', (_, edit, conditions) => {
  const left: Record<string, number> = {};
  const count = ({ linkId, enableWhen, item }: QuestionnaireItem) => {
    // Leaves out `allergy` and `drug`, which had no conditions to begin with. A question that has
    // lost its conditions is still counted, as 0.
    if (STORED.some((one) => one.linkId === linkId && !one.enableWhen)) return;
    left[linkId] = enableWhen?.length ?? 0;
    item?.forEach(count);
  };
  saveEdited(edit)?.forEach(count);
  expect(left).toEqual(conditions);
});

// `storedCode` links the renamed option to the condition in `dose`, which still names `aspirin`.
// Code and display are both replaced.
it('gives conditions the new code of an option whose text was corrected', () => {
  const options = [{ display: 'أسبرين أطفال', code: 'أسبرين-أطفال', storedCode: 'aspirin' }];
  const group = saveEdited(change('drug', { options }))?.[2];
  expect(group?.item?.[0]?.enableWhen).toEqual([
    { question: 'drug', operator: '=', answerCoding: { code: 'أسبرين-أطفال', display: 'أسبرين أطفال' } },
  ]);
});
