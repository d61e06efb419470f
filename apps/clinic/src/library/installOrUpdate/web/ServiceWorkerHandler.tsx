import { useEffect } from 'react';
import { followServiceWorker } from './followServiceWorker';

/** Follows the service worker's state for the screens, as long as somebody is signed in. */
export function ServiceWorkerHandler() {
  useEffect(followServiceWorker, []);
  return null;
}
