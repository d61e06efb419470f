import { useIsTouch } from '../viewport';

/** Whether a list is refreshed by pulling it down. */
export const usePullsToRefresh = useIsTouch;
