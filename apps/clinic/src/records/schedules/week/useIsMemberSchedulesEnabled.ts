import { useValue } from '@legendapp/state/react';
import { isMemberSchedulesEnabled$, resolveMemberSchedulesEnabled } from '#/library/flags/featureFlags';

/** Whether members can have hours of their own. Where they can't, stored ones don't count. */
export const useIsMemberSchedulesEnabled = () => resolveMemberSchedulesEnabled(useValue(isMemberSchedulesEnabled$));
