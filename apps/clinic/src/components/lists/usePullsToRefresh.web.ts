import type { useIsTouch } from '../../../../components/viewport';

/** Browsers reload the whole page then. */
export const usePullsToRefresh: typeof useIsTouch = () => false;
