export { isOtaBundleReady } from './phone/pendingBundle';
export { checkForUpdates } from './phone/runCheck';
export { startUpdateChecks } from './phone/startChecks';

/** Whether people can ask for a check. */
export const canCheckForUpdatesManually: boolean = true;

/** Whether a required update is looked for again and again, and lets a device without a network work on. */
export const requiredUpdateRechecks: boolean = true;
