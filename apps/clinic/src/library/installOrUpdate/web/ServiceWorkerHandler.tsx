import { useEffect } from 'react';
import { followServiceWorker } from './followServiceWorker';

/** Keeps what the screens know of the service worker, as long as somebody is signed in. */
export function ServiceWorkerHandler() {
  useEffect(followServiceWorker, []);
  return null;
}
