/** What an interrupted task throws, on all platforms. */
export const abortError = (message = 'Aborted') => Object.assign(new Error(message), { name: 'AbortError' });
