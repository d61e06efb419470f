/*
 * Tests the queries for templates and filled forms, and the creation of a form, against a test
 * database that is opened and closed around each test. A test starts from five templates, four of
 * them with one version, and then adds versions, archives templates or begins forms through
 * submitNewFilledForm. Two helpers reduce the query results to ids, so that the expectations show
 * which rows came back and in what order.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createEmptyQuestionnaire } from '../questionnaire/questionnaire';
import { parseResponse } from '../questionnaire/questionnaireResponse';
import { createBuildTemplatesQuery } from '../templates/createBuildTemplatesQuery';
import { createBuildFilledFormsQuery } from './createBuildFilledFormsQuery';
import { submitNewFilledForm } from './submitNewFilledForm';

let opened: Awaited<ReturnType<typeof openTestDatabase>>;
const place = { organizationId: 'clinic', patientId: 'rana' };

/**
 * `day` must have one digit, since it is written behind a 0 in the date. A higher day makes a
 * version newer, as 'health 2' on day 2 is to 'health 1' on day 1. Without `questionnaire_json` a
 * valid questionnaire is stored; passing text allows a damaged one.
 */
const addVersion = (id: string, form_template_id: string, day: number, questionnaire_json?: string) =>
  opened.insert('form_template_versions', {
    id,
    form_template_id,
    created_at: `2026-01-0${day}T08:00:00.000Z`,
    questionnaire_json: questionnaire_json ?? JSON.stringify(createEmptyQuestionnaire(id)),
  });

beforeEach(async () => {
  opened = await openTestDatabase();
  const template = { organization_id: 'clinic', type: 'patient', archived_at: null };
  await opened.insert(
    'form_templates',
    { ...template, id: 'health', name: 'صحة' },
    { ...template, id: 'consent', name: 'إقرار' },
    { ...template, id: 'implant', name: 'زرع', type: 'treatment' },
    { ...template, id: 'foreign', name: 'غريب', organization_id: 'other' },
    { ...template, id: 'unwritten', name: 'فارغ' },
  );
  // 'unwritten' is left without a version, which shows up as null in the results of the template
  // query.
  for (const id of ['health', 'consent', 'implant', 'foreign']) await addVersion(`${id} 1`, id, 1);
});
afterEach(() => opened.powersync.close());

const versions = async () =>
  (await createBuildTemplatesQuery('clinic')(opened.db).execute()).map(({ version_id }) => version_id);
const listed = async (treatmentId?: string) =>
  (await createBuildFilledFormsQuery('clinic', 'rana', treatmentId)(opened.db).execute()).map(({ id }) => id);

it('finds the newest version of each template that is in use', async () => {
  await addVersion('health 2', 'health', 2);
  // The order follows the names, not the ids. 'foreign' is absent because it belongs to another
  // organization, and 'health 1' because 'health 2' is newer.
  expect(await versions()).toEqual(['consent 1', 'implant 1', 'health 2', null]);
  await opened.db
    .updateTable('form_templates')
    .set({ archived_at: '2026-02-01' })
    .where('id', '=', 'consent')
    .execute();
  expect(await versions()).toEqual(['implant 1', 'health 2', null]);
});

it('lists a form as soon as it is begun, also when its template is no longer in use', async () => {
  const general = await submitNewFilledForm(opened.db, { ...place, versionId: 'health 1' });
  const ofCrown = await submitNewFilledForm(opened.db, { ...place, versionId: 'implant 1', treatmentId: 'crown' });
  await submitNewFilledForm(opened.db, { ...place, versionId: 'health 1', patientId: 'omar' });
  // Has no condition, so it archives the templates of both listed forms as well.
  await opened.db.updateTable('form_templates').set({ archived_at: '2026-02-01' }).execute();
  // Sorted on both sides, because forms begun within the same millisecond have an equal
  // `updated_at` and so no certain order.
  expect((await listed()).toSorted()).toEqual([general, ofCrown].toSorted());
  expect(await listed('crown')).toEqual([ofCrown]);
});

it('puts the form that was changed last at the top', async () => {
  const ids = [
    await submitNewFilledForm(opened.db, { ...place, versionId: 'health 1' }),
    await submitNewFilledForm(opened.db, { ...place, versionId: 'consent 1' }),
  ];
  const later = new Date(Date.now() + 60_000).toISOString();
  for (const id of ids) {
    await opened.db.updateTable('filled_forms').set({ updated_at: later }).where('id', '=', id).execute();
    expect((await listed())[0]).toBe(id);
    // Moves this form into the past; otherwise both would carry `later` in the next round and tie.
    await opened.db.updateTable('filled_forms').set({ updated_at: '2026-01-01' }).where('id', '=', id).execute();
  }
});

// `undefined` makes addVersion store its default, whose only outermost item is 'patient-info'. The
// broken-off JSON makes parseQuestionnaire return undefined, so that form gets an empty list of
// items.
it.each([
  ['as many places for answers as there are questions', undefined, ['patient-info']],
  ['no place for answers where the questions cannot be read', '{"item":', []],
])('creates a form with %s', async (_, questions, ids) => {
  await addVersion('health 2', 'health', 2, questions);
  const id = await submitNewFilledForm(opened.db, { ...place, versionId: 'health 2' });
  const form = await opened.db.selectFrom('filled_forms').selectAll().where('id', '=', id).executeTakeFirstOrThrow();
  expect(parseResponse(form.response_json)?.item.map(({ linkId }) => linkId)).toEqual(ids);
  expect(form).toMatchObject({ status: 'in_progress', treatment_id: null, finalized_at: null });
});
