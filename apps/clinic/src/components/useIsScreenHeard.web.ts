/** Browsers tell nobody. */
export const useIsScreenHeard = () => false;
