import { useState } from 'react';
import { userSetting$ } from '../../../library/storage/userSetting';
import { beginWith, type SetupProgress } from './setupProgress';

const remembered$ = userSetting$<SetupProgress | null>('onboarding.setup', null);

export const forgetSetupProgress = () => remembered$.set(null);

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
