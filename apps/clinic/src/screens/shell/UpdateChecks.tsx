import { useEffect } from 'react';
import { startUpdateChecks } from '#/library/installOrUpdate/checkForUpdates';
import { ServiceWorkerHandler } from '#/library/installOrUpdate/web/ServiceWorkerHandler';

let isStarted = false;

/** Looks for new versions from now on, also after somebody else has signed in. */
export default function UpdateChecks() {
  useEffect(() => {
    if (isStarted) return;
    isStarted = true;
    startUpdateChecks();
  }, []);
  return <ServiceWorkerHandler />;
}
