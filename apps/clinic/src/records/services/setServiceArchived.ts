import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { toDbBool } from '#/library/data/dbHelpers';
import { upsertServiceCustomization } from './upsertServiceCustomization';

type Options = { organizationId: string; serviceId: string; isArchived: boolean };

/** Only writes `archived`: a service without a price must not get one, not even 0. */
export const setServiceArchived = async (
  db: Kysely<ClinicDatabase>,
  { isArchived, ...service }: Options,
): Promise<void> => {
  await db
    .transaction()
    .execute((transaction) => upsertServiceCustomization(transaction, service, { archived: toDbBool(isArchived) }));
};
