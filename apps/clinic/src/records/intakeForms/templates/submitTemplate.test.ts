/*
 * Runs saving, listing, reading and archiving of templates against a test database that is opened
 * anew for each test. Saves go through `submitTemplate`, and the results are read back with the
 * same queries that the application has, or straight from the table of versions.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { buildQuestionnaire } from './buildQuestionnaire';
import { createBuildTemplatesQuery } from './createBuildTemplatesQuery';
import { deleteTemplate } from './deleteTemplate';
import { readTemplateItems } from './readTemplateItems';
import { submitTemplate } from './submitTemplate';

const NOW = '2026-05-04T10:00:00.000Z';
const question = (linkId: string) => ({ linkId, text: '', type: 'string', required: false, options: [] });

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  // Only `Date` is faked, so that timers the database may wait for keep running.
  vi.useFakeTimers({ now: new Date(NOW), toFake: ['Date'] });
  clinic = await openTestDatabase();
});
afterEach(async () => {
  vi.useRealTimers();
  await clinic.powersync.close();
});

const submit = (name: string, items: ReturnType<typeof question>[], editId?: string) =>
  submitTemplate(clinic.db, { values: { name, items }, editId, type: 'patient', organizationId: 'clinic' });
const versions = () => clinic.db.selectFrom('form_template_versions').selectAll().orderBy('created_at').execute();
const list = () => createBuildTemplatesQuery('clinic')(clinic.db).execute();

it('adds a version at every save, and goes on from the newest one', async () => {
  const { id } = await submit(' استمارة ', [question('q-1')]);
  expect(await list()).toMatchObject([{ id, name: 'استمارة', type: 'patient' }]);
  // A year ahead of the faked clock, like a version from a device whose clock is wrong.
  const ahead = '2027-05-04T10:00:00.000Z';
  const questionnaire_json = JSON.stringify(buildQuestionnaire('من جهاز آخر', [question('q-2')]));
  await clinic.insert('form_template_versions', {
    id: 'other',
    form_template_id: id,
    questionnaire_json,
    created_at: ahead,
  });
  expect(await readTemplateItems(clinic.db, id)).toMatchObject({ versionId: 'other', items: [{ linkId: 'q-2' }] });

  expect(await submit('أخرى', [question('q-3')], id)).toEqual({ id, name: 'أخرى', isEdit: true });
  expect(await readTemplateItems(clinic.db, id)).toMatchObject({ items: [{ linkId: 'q-3' }] });
  // The last save happens at `NOW` too, but gets the newest time plus one millisecond. With `NOW`
  // itself it would sort behind `other`, and its questions would not be the current ones.
  expect((await versions()).map(({ created_at }) => created_at)).toEqual([NOW, ahead, '2027-05-04T10:00:00.001Z']);
  expect(await list()).toMatchObject([{ name: 'أخرى' }]);
});

// The save is refused before it writes anything, so the one version left is that of the first
// save.
it('saves nothing into a template that was archived meanwhile', async () => {
  const { id } = await submit('استمارة', []);
  await deleteTemplate(clinic.db, { id });
  expect(await list()).toEqual([]);
  await expect(submit('أخرى', [], id)).rejects.toThrow('أُرشف');
  expect(await versions()).toHaveLength(1);
});
