/*
 * Adds two form templates to the clinic, each with one version that holds its questionnaire as
 * JSON, then fills them in for randomly picked treatments. The versions have to exist first, since
 * a filled form refers to one by id. A response is made by walking the questionnaire's items in
 * order and drawing an answer that fits each question's type. Those draws use the draft's main
 * random source, so one more or one fewer shifts whatever is drawn later.
 */
import {
  COMPLAINTS,
  DIAGNOSIS_FORM,
  HEALTH_FORM,
  MEDICINES,
  type Questionnaire,
  type QuestionnaireItem,
} from './content/forms.ts';
import type { Draft } from './draft.ts';
import type { Patient } from './patients.ts';
import type { Treatment } from './treatments.ts';

/**
 * Gives one answer under the key for its type. A choice gives back one of the question's own
 * options as it stands.
 */
const makeUpAnswer = ({ random, calendar }: Draft, { linkId, type, answerOption = [] }: QuestionnaireItem) => {
  switch (type) {
    case 'boolean':
      return { valueBoolean: random.chance(0.25) };
    case 'integer':
      return { valueInteger: random.whole(0, 4) };
    case 'date':
      return { valueDate: calendar.dateOf(-random.whole(60, 900)) };
    case 'choice':
      return random.pick(answerOption);
    default:
      return { valueString: random.pick(linkId === 'q-complaint' ? COMPLAINTS : MEDICINES) };
  }
};

/** The answers in the order of the questions; those about the patient come from the patient's own record. */
const makeUpResponse = (draft: Draft, { item }: Questionnaire) => {
  // Yes and no answers of this one response by `linkId`, also across groups. A condition can only
  // see questions answered before it, so the items must be walked in order.
  const saysYes = new Map<string, boolean | undefined>();
  const answerItem = (question: QuestionnaireItem): object => {
    const { linkId, text, item: children, readOnly, enableWhen = [] } = question;
    if (children) return { linkId, text, item: children.map(answerItem) };
    // A question without conditions is always asked, as `every` holds for an empty list. If the
    // answer was false and the condition wants true, only `linkId` and `text` are kept.
    const isAsked = enableWhen.every((condition) => saysYes.get(condition.question) === condition.answerBoolean);
    if (readOnly || !isAsked) return { linkId, text };
    const answer = makeUpAnswer(draft, question);
    if ('valueBoolean' in answer) saysYes.set(linkId, answer.valueBoolean);
    return { linkId, text, answer: [answer] };
  };
  return { resourceType: 'QuestionnaireResponse', status: 'completed', item: item.map(answerItem) };
};

/**
 * Gives the id of the version, not of the template, because filled forms point to the version.
 */
const addTemplate = ({ add, clinicId }: Draft, type: 'patient' | 'treatment', questionnaire: Questionnaire) => {
  const form_template_id = add('form_templates', { organization_id: clinicId, name: questionnaire.title, type });
  return add('form_template_versions', { form_template_id, questionnaire_json: JSON.stringify(questionnaire) });
};

/** The clinic's forms, and what was written into them on a first visit. */
export const addForms = (draft: Draft, patients: readonly Patient[]): void => {
  const { add, random, calendar, clinicId } = draft;
  const healthForm = addTemplate(draft, 'patient', HEALTH_FORM);
  const diagnosisForm = addTemplate(draft, 'treatment', DIAGNOSIS_FORM);

  // The questionnaire is compared by identity, so pass the imported constant itself: a copy of the
  // diagnosis form would get no `treatment_id`.
  const fill = (
    questionnaire: Questionnaire,
    version: string,
    { patient, visits: [at = ''], ...treatment }: Treatment,
  ) => {
    const created_at = calendar.after(at, -20);
    const isFinal = random.chance(0.5);
    add('filled_forms', {
      organization_id: clinicId,
      patient_profile_id: patient.id,
      treatment_id: questionnaire === DIAGNOSIS_FORM ? treatment.id : null,
      form_template_version_id: version,
      status: 'completed',
      response_json: JSON.stringify(makeUpResponse(draft, questionnaire)),
      finalized_at: isFinal ? at : null,
      created_at,
      updated_at: at,
    });
  };
  // At most one treatment for each patient, the first in the list that has a visit, so `fill` has
  // a time to work with.
  const treated = patients.flatMap(({ treatments }) =>
    treatments.filter(({ visits }) => visits.length > 0).slice(0, 1),
  );
  for (const treatment of random.some(treated, 30)) fill(HEALTH_FORM, healthForm, treatment);
  for (const treatment of random.some(treated, 12)) fill(DIAGNOSIS_FORM, diagnosisForm, treatment);
};
