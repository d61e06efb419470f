/** Browsers have it built in. */
export const installRandomness = () => {};
