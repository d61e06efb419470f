/** In a browser, all versions come from the server that it was opened from. */
export const UpdateSourceField = () => null;
