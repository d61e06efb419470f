import type { useIsTouch } from '../viewport';

/** Browsers reload the whole page then. */
export const usePullsToRefresh: typeof useIsTouch = () => false;
