import { useMemo } from 'react';
import { useLiveQuery } from '../data/liveQueries';
import { createBuildBanQuery } from './queries';
import { useUser } from './userContext';

/** Whether the operators have shut the signed-in user out; known offline too. */
export const useIsBanned = () => {
  const userId = useUser().userId ?? '';
  const { data = [] } = useLiveQuery(
    useMemo(() => createBuildBanQuery(userId), [userId]),
    'user:ban',
  );
  return data.length > 0;
};
