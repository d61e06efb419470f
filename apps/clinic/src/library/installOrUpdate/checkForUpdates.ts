export { isOtaBundleReady } from './phone/pendingBundle';
export { checkForUpdates } from './phone/runCheck';
export { startUpdateChecks } from './phone/startChecks';

/** Whether people can ask for a check. */
export const canCheckForUpdatesManually: boolean = true;

/** A required update is looked for again and again, and doesn't block a device without a network. */
export const requiredUpdateRechecks: boolean = true;
