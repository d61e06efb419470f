/** Lets the application open without a network. Signing out removes it: call this again after signing in. */
export const registerServiceWorker = () => {
  const askedAt = Date.now();
  navigator.serviceWorker
    ?.register('/sw.js')
    // A worker that was stopped by a sign-out is started again, not installed anew.
    .then(({ active }) => active?.postMessage({ askedAt }))
    .catch((error) => {
      console.warn('The application will not open without a network:', error);
    });
};
