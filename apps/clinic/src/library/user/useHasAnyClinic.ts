import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useLiveQuery } from '../data/liveQueries';

const buildAnyClinicQuery = (db: Kysely<ClinicDatabase>) => db.selectFrom('organizations').select('id').limit(1);

/** Whether a clinic lies on this device; taken for granted until that is known. */
export const useHasAnyClinic = () => useLiveQuery(buildAnyClinicQuery, 'user:any-clinic').data?.length !== 0;
