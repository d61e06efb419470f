import type { useIsTouch } from '../viewport';

/** In browsers, pulling down reloads the whole page. */
export const usePullsToRefresh: typeof useIsTouch = () => false;
