/** A phone has the application's files anyway. */
export const registerServiceWorker = () => {};
