import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { toDbBool } from '#/library/data/dbHelpers';
import { settleService } from './settleService';

type Options = { organizationId: string; serviceId: string; isArchived: boolean };

/** A service that the clinic never priced gets no price by this either: 0 would be one. */
export const setServiceArchived = async (
  db: Kysely<ClinicDatabase>,
  { isArchived, ...service }: Options,
): Promise<void> => {
  await db
    .transaction()
    .execute((transaction) => settleService(transaction, service, { archived: toDbBool(isArchived) }));
};
