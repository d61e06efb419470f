/** Browsers reload the whole page then. */
export const usePullsToRefresh = () => false;
