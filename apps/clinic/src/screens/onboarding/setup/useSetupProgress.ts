import { useEffect, useState } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { hasSyncedSinceStart } from '#/library/data/syncStatus';
import { createLogger } from '#/library/logging/createLogger';
import { useNullableUser } from '#/library/user/userContext';
import { pause } from '#/utils/pause';
import type { SetupProgress, StoredProgress } from './setupProgress';

const logger = createLogger('OnboardingSetup');

/** After this time without stored progress, the set-up begins from its start: the connection may be slow. */
const LONGEST_WAIT_MS = 10_000;
/** How long stored progress waits for a sync, which may bring what another device did since. */
const NEWS_WAIT_MS = 3000;
const POLL_MS = 150;

/**
 * How far the user has come, on whichever device that was; null if nowhere. Undefined until it is known. Read once:
 * what another device does meanwhile leads nobody out of a step.
 */
export const useStoredProgress = (): StoredProgress | null | undefined => {
  const system = useSystem();
  const { userId } = useNullableUser();
  const [stored, setStored] = useState<StoredProgress | null>();
  useEffect(() => {
    let isOver = false;
    const find = async () => {
      const preferences = system.db
        .selectFrom('user_preferences')
        .where('user_id', '=', userId)
        .select('setup_progress');
      for (const begunAt = Date.now(); !isOver; await pause(POLL_MS)) {
        const isUpToDate = hasSyncedSinceStart(system.currentStatus);
        const row = await preferences.executeTakeFirst().catch(() => undefined);
        const isLate = Date.now() - begunAt > (row ? NEWS_WAIT_MS : LONGEST_WAIT_MS);
        if ((row && isUpToDate) || isLate) return setStored(JSON.parse(row?.setup_progress ?? 'null'));
      }
    };
    void find();
    return () => {
      isOver = true;
    };
  }, [system, userId]);
  return stored;
};

/** Where somebody stands. A reload leads back there, and so does another device. */
export const useSetupProgress = (begin: () => SetupProgress) => {
  const { db } = useSystem();
  const { userId } = useNullableUser();
  const [progress, setProgress] = useState(begin);
  const move = (change: Partial<SetupProgress>) => {
    const next = { ...progress, ...change };
    setProgress(next);
    db.updateTable('user_preferences')
      .set({ setup_progress: JSON.stringify(next), updated_at: new Date().toISOString() })
      .where('user_id', '=', userId)
      .execute()
      .catch((error) => logger.warn('How far the set-up has come was not kept', error));
  };
  return [progress, move] as const;
};
