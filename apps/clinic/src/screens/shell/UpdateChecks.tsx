import { useEffect } from 'react';
import { startUpdateChecks } from '#/library/installOrUpdate/checkForUpdates';
import { ServiceWorkerHandler } from '#/library/installOrUpdate/web/ServiceWorkerHandler';

let isStarted = false;

/** Starts the checks for new versions. They go on when another user signs in. */
export default function UpdateChecks() {
  useEffect(() => {
    if (isStarted) return;
    isStarted = true;
    startUpdateChecks();
  }, []);
  return <ServiceWorkerHandler />;
}
