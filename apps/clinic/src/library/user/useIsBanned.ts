import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useLiveQuery } from '../data/liveQueries';
import { useUser } from './userContext';

const createBuildBanQuery = (userId: string) => (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('user_bans').where('user_id', '=', userId).select('id').limit(1);

/** Whether the operators have shut the signed-in user out; known offline too. */
export const useIsBanned = () => {
  const userId = useUser().userId ?? '';
  const { data = [] } = useLiveQuery(
    useMemo(() => createBuildBanQuery(userId), [userId]),
    'user:ban',
  );
  return data.length > 0;
};
