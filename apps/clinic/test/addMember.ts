/*
 * Stores somebody as two rows, first the membership and then the profile, which belong together by
 * their `user_id`.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Member = {
  /** The membership's id. */
  id: string;
  user_id?: string;
  first_name?: string | null;
  roles?: readonly string[];
  created_at?: string;
  disabled_at?: string | null;
};

/** Somebody who works in the clinic of `openTestClinic`, a doctor by default. */
export const addMember = async (
  db: Kysely<ClinicDatabase>,
  { id, user_id = id, first_name = id, roles = ['doctor'], ...membership }: Member,
) => {
  // Optional fields come in last, and only when given. With `id: 'rana'` alone, the user's id and
  // the first name are "rana" too.
  const member = { id, user_id, organization_id: 'clinic', roles: JSON.stringify(roles), ...membership };
  await db
    .insertInto('user_organization_associations')
    .values(member as never)
    .execute();
  await db
    .insertInto('user_profiles')
    .values({ id: user_id, user_id, first_name } as never)
    .execute();
};
