/** Android's numbers are as good as those of browsers. */
export const polyfillNumbers = async () => {};
