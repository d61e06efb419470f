/**
 * A worker that ends with its page. Safari keeps a page that was left, asleep, for whoever goes back, and its workers
 * keep their locks meanwhile: the next page would wait for the database in vain. Who does go back loads the page anew.
 */
export const openWorker = (address: string): Worker => {
  const worker = new Worker(address, { type: 'module' });
  window.addEventListener('pagehide', ({ persisted }) => {
    if (!persisted) return;
    worker.terminate();
    window.addEventListener('pageshow', () => window.location.reload(), { once: true });
  });
  return worker;
};
