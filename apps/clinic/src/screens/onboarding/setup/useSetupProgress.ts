import { useState } from 'react';
import { userSetting$ } from '#/library/storage/userSetting';
import { forgetResourcesDrafts } from './resourcesDrafts';
import { beginWith, type SetupProgress } from './setupProgress';

const remembered$ = userSetting$<SetupProgress | null>('onboarding.setup', null);

/** The clinic that was set up last: browsers still offer the way back to its steps. */
const endedWith$ = userSetting$<string | null>('onboarding.setupEnded', null);

export const endSetup = (organizationId: string | null = null) => {
  remembered$.set(null);
  forgetResourcesDrafts();
  endedWith$.set(organizationId);
};

export const hasEndedSetup = (organizationIds: readonly string[]) =>
  organizationIds.some((id) => id === endedWith$.peek());

/** Where somebody stands with these clinics. A reload leads back there. */
export const useSetupProgress = (organizationIds: readonly string[]) => {
  const [progress, setProgress] = useState(() => beginWith(organizationIds, remembered$.peek()));
  const move = (change: Partial<SetupProgress>) => {
    const next = { ...progress, ...change };
    remembered$.set(next);
    setProgress(next);
  };
  return [progress, move] as const;
};
