/*
 * Adds, changes and deletes the notes of treatments, with a check against lost edits only where an
 * existing text is replaced.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';

type Db = Kysely<ClinicDatabase>;
/**
 * With a null member the note is stored without an author, and the list still shows it.
 */
type NewNote = { treatmentId: string; memberId: string | null; body: string };

export const submitTreatmentNote = async (db: Db, { treatmentId, memberId, body }: NewNote) => {
  // Taken once, so that a new note has equal creation and update times.
  const now = new Date().toISOString();
  await db
    .insertInto('treatment_notes')
    .values({
      id: createId(),
      treatment_id: treatmentId,
      body,
      created_by_member_id: memberId,
      created_at: now,
      updated_at: now,
    })
    .execute();
};

type Change = { id: string; body: string; before: string };

/** Changes a note; resolves to false if it no longer has the text that the user started from. */
export const saveTreatmentNote = (db: Db, { id, body, before }: Change): Promise<boolean> =>
  db.transaction().execute(async (transaction) => {
    // Read in the same transaction as the update, so that no other write can come between
    // comparison and change.
    const stored = await transaction
      .selectFrom('treatment_notes')
      .select('body')
      .where('id', '=', id)
      .executeTakeFirst();
    // A deleted note has no row and is refused too; a null body counts as empty text.
    if (!stored || (stored.body ?? '') !== before) return false;
    const changes = { body, updated_at: new Date().toISOString() };
    await transaction.updateTable('treatment_notes').set(changes).where('id', '=', id).execute();
    return true;
  });

export const deleteTreatmentNote = (db: Db, id: string) =>
  db.deleteFrom('treatment_notes').where('id', '=', id).execute();
