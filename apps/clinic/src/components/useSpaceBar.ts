/** Needed in browsers only. */
export const useSpaceBar = () => {};
