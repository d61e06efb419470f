/*
 * Saves preferences as an update if the clinic has a row, otherwise as an insert. The lookup and
 * the write share one transaction, because nothing else here keeps two simultaneous saves from
 * both inserting.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';

export type OrganizationPreferences = Omit<
  StoredRow<'organization_preferences'>,
  'id' | 'organization_id' | 'created_at' | 'updated_at'
>;

/** Sets some of a clinic's preferences and leaves the others. The clinic has one row for all of them. */
export const saveOrganizationPreferences = (
  db: Kysely<ClinicDatabase>,
  organizationId: string,
  preferences: Partial<OrganizationPreferences>,
): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const now = new Date().toISOString();
    const known = await tx
      .selectFrom('organization_preferences')
      .where('organization_id', '=', organizationId)
      .select('id')
      .limit(1)
      .executeTakeFirst();
    if (known) {
      // Only the columns named in `preferences` and `updated_at` are set, so the others keep their
      // values.
      await tx
        .updateTable('organization_preferences')
        .set({ ...preferences, updated_at: now })
        .where('organization_id', '=', organizationId)
        .execute();
      return;
    }
    // The spread comes first so that the id, clinic and timestamps set here win over keys of the
    // same name.
    const row = { ...preferences, id: createId(), organization_id: organizationId, created_at: now, updated_at: now };
    await tx.insertInto('organization_preferences').values(row).execute();
  });
