/*
 * Stores one health questionnaire as a template with a version, then adds completed answers for
 * some of the patients. The ids returned by the first two inserts link the rows, so template,
 * version and filled forms have to be added in this order. Questions and answers are matched only
 * by their position in the list.
 */
import type { Draft } from './draft.ts';
import type { Patient } from './patients.ts';

const choice = (code: string, display: string) => ({ valueCoding: { code, display } });

/**
 * The order of `item` is also the order of `answers` below: a question added or moved here needs
 * the same change there. The name of the medicine is asked for only when the first answer is yes.
 */
const QUESTIONNAIRE = {
  resourceType: 'Questionnaire',
  status: 'active',
  title: 'الاستمارة الصحّية',
  item: [
    { linkId: 'allergy', text: 'هل لديك حسّاسية من دواء؟', type: 'boolean', required: true },
    {
      linkId: 'allergy-name',
      text: 'من أيّ دواء؟',
      type: 'string',
      enableWhen: [{ question: 'allergy', operator: '=', answerBoolean: true }],
    },
    {
      linkId: 'smoking',
      text: 'التدخين',
      type: 'choice',
      answerOption: [choice('never', 'لا أدخّن'), choice('sometimes', 'أحيانًا'), choice('daily', 'يوميًا')],
    },
    { linkId: 'last-visit', text: 'آخر زيارة لطبيب أسنان', type: 'date' },
  ],
};

/** The clinic's health form, and what some patients wrote into it. */
export const addForms = ({ add, clinicId, calendar, random }: Draft, patients: readonly Patient[]) => {
  const form_template_id = add('form_templates', {
    organization_id: clinicId,
    name: QUESTIONNAIRE.title,
    type: 'patient',
  });
  const form_template_version_id = add('form_template_versions', {
    form_template_id,
    questionnaire_json: JSON.stringify(QUESTIONNAIRE),
  });
  for (const patient of random.some(patients, 24)) {
    const isAllergic = random.chance(0.2);
    // Without an allergy, `undefined` holds the second place. Left out, the smoking answer would
    // land under the medicine's name and the date under smoking.
    const answers = [
      { valueBoolean: isAllergic },
      ...(isAllergic ? [{ valueString: 'بنسلين' }] : [undefined]),
      random.pick([choice('never', 'لا أدخّن'), choice('daily', 'يوميًا')]),
      { valueDate: calendar.dateOf(-random.whole(60, 900)) },
    ];
    // An item whose place holds `undefined` keeps its id and text but gets no `answer` key.
    const response = {
      resourceType: 'QuestionnaireResponse',
      status: 'completed',
      item: QUESTIONNAIRE.item.map(({ linkId, text }, index) => ({
        linkId,
        text,
        ...(answers[index] ? { answer: [answers[index]] } : {}),
      })),
    };
    // One time serves for both columns, so the form counts as finished the moment it was created.
    const created_at = calendar.at(-random.whole(1, 300), 10 * 60);
    add('filled_forms', {
      organization_id: clinicId,
      patient_profile_id: patient.id,
      form_template_version_id,
      status: 'completed',
      response_json: JSON.stringify(response),
      finalized_at: created_at,
      created_at,
    });
  }
};
