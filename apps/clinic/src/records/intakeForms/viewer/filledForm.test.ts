/*
 * Checks saving, deleting and reading of a form directly against a test database, without a
 * screen. Each test starts with one unfinished form of the patient "rana" and compares the stored
 * row before and after the calls. Together they pin down that a final form no longer changes and
 * that late writes are refused with the matching error.
 */
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import type { QuestionnaireResponse } from '../questionnaire/questionnaireResponse';
import { createBuildFilledFormQuery } from './createBuildFilledFormQuery';
import { deleteFilledForm } from './deleteFilledForm';
import { FORM_FINALIZED_ERROR, FORM_GONE_ERROR, saveFilledForm } from './saveFilledForm';

const OLD = '2026-01-01T08:00:00.000Z';
/**
 * Its status is "completed", which saveFilledForm carries over to the row's own status.
 */
const responseOf = (answer: string): QuestionnaireResponse => ({
  resourceType: 'QuestionnaireResponse',
  status: 'completed',
  item: [{ linkId: 'q-allergy', answer: [{ valueString: answer }] }],
});
const penicillin = responseOf('بنسلين');

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
beforeEach(async () => {
  ({ db } = await openTestDatabase());
  // No version of the questions is given. The row is still found in the last test, because the
  // query joins them with a left join.
  const form = { id: 'form', patient_profile_id: 'rana', status: 'in_progress', updated_at: OLD };
  await db
    .insertInto('filled_forms')
    .values(form as never)
    .execute();
});

/**
 * Needs no condition, as the table holds one row at most.
 */
const read = () => db.selectFrom('filled_forms').selectAll().executeTakeFirst();

it('stores the answers, and finalises the form only when asked to', async () => {
  await saveFilledForm(db, { filledFormId: 'form', response: penicillin });
  const saved = await read();
  expect(saved).toMatchObject({ response_json: JSON.stringify(penicillin), status: 'completed', finalized_at: null });
  // OLD lies in the past, so any save that sets the time has to change it.
  expect(saved?.updated_at).not.toBe(OLD);

  // The first save left finalized_at empty, so this one may still replace the answers.
  await saveFilledForm(db, { filledFormId: 'form', response: responseOf('لاتكس'), isFinal: true });
  const final = await read();
  expect(final?.response_json).toContain('لاتكس');
  // Both columns get the same moment, taken once per save.
  expect(final?.finalized_at).toBe(final?.updated_at);
});

it('changes nothing in a form that was finalised or deleted meanwhile, and says so', async () => {
  await saveFilledForm(db, { filledFormId: 'form', response: penicillin, isFinal: true });
  const final = await read();
  // The late answer differs from the stored one, so neither saving nor finalising passes as a
  // repeated press.
  for (const isFinal of [false, true]) {
    const late = saveFilledForm(db, { filledFormId: 'form', response: responseOf('لا'), isFinal });
    await expect(late).rejects.toThrow(FORM_FINALIZED_ERROR);
  }
  // The second of two quick presses.
  await saveFilledForm(db, { filledFormId: 'form', response: penicillin, isFinal: true });
  // Equal in every column, updated_at included: identical answers end the save before it writes.
  expect(await read()).toEqual(final);

  await deleteFilledForm(db, 'form');
  const late = saveFilledForm(db, { filledFormId: 'form', response: penicillin });
  await expect(late).rejects.toThrow(FORM_GONE_ERROR);
  // The refused save must not bring the deleted row back.
  expect(await read()).toBeUndefined();
});

it('reads a form only for its own patient', async () => {
  // The id is right both times, so the patient alone makes the difference between one row and
  // none.
  const readFor = (patientId: string) => createBuildFilledFormQuery({ patientId, filledFormId: 'form' })(db).execute();
  expect([(await readFor('rana')).length, (await readFor('huda')).length]).toEqual([1, 0]);
});
