import { useIsTouch } from '../../../../components/viewport';

/** Whether a list is refreshed by pulling it down. */
export const usePullsToRefresh = useIsTouch;
