/*
 * Runs the notes query and the write functions against a test database that is opened anew for
 * each test, so no rows carry over.
 */
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildTreatmentNotesQuery } from './createBuildTreatmentNotesQuery';
import { saveTreatmentNote, submitTreatmentNote } from './submitTreatmentNote';

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
beforeEach(async () => {
  const opened = await openTestDatabase();
  db = opened.db;
  // Vitest calls a function returned from beforeEach as cleanup after the test.
  return () => opened.powersync.close();
});

/**
 * The id doubles as the body. The extra columns are spread last, so they can replace the defaults,
 * even the treatment.
 */
const addNote = (id: string, created_at: string, row: object = {}) =>
  db
    .insertInto('treatment_notes')
    .values({ id, treatment_id: 'crown', body: id, created_at, ...row } as never)
    .execute();
const read = () => createBuildTreatmentNotesQuery('crown')(db).execute();

it('lists a treatment’s notes, latest first, including those of unknown authors', async () => {
  await db
    .insertInto('user_organization_associations')
    .values({ id: 'huda', user_id: 'huda-user' } as never)
    .execute();
  await db
    .insertInto('user_profiles')
    .values({ id: 'p', user_id: 'huda-user', first_name: 'هدى', last_name: null } as never)
    .execute();
  // This note and the next share a time, so the order falls to the id, descending: 'b' before 'a'.
  await addNote('a', '2026-01-01');
  await addNote('b', '2026-01-01', { created_by_member_id: 'huda' });
  // No member 'gone' exists, so the note must stay in the list with a null name.
  await addNote('latest', '2026-01-02', { created_by_member_id: 'gone' });
  // The newest of all, but of another treatment, so it would come first if the query did not
  // filter.
  await addNote('of another', '2026-01-03', { treatment_id: 'filling' });
  expect((await read()).map(({ id, author_first_name }) => [id, author_first_name])).toEqual([
    ['latest', null],
    ['b', 'هدى'],
    ['a', null],
  ]);
});

it('does not overwrite a note that has changed since', async () => {
  await submitTreatmentNote(db, { treatmentId: 'crown', memberId: 'huda', body: 'اللون A2' });
  const [note] = await read();
  const id = note?.id ?? '';
  expect(note).toMatchObject({ body: 'اللون A2', created_by_member_id: 'huda' });

  expect(await saveTreatmentNote(db, { id, before: 'اللون A2', body: 'اللون A3' })).toBe(true);
  // Still starts from A2 while A3 is stored, so it is refused and A3 stays.
  expect(await saveTreatmentNote(db, { id, before: 'اللون A2', body: 'اللون B1' })).toBe(false);
  expect((await read())[0]?.body).toBe('اللون A3');
  // An empty starting text must not pass for a note that does not exist.
  expect(await saveTreatmentNote(db, { id: 'deleted', before: '', body: 'اللون B1' })).toBe(false);
});
