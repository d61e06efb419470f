/** Phones press by touch. */
export const useSpaceBar = () => {};
