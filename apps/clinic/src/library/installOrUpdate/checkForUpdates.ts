/** Whether people can ask for a check. */
export const canCheckForUpdatesManually = true;

/** A required update is looked for again and again, and doesn't block a device without a network. */
export const requiredUpdateRechecks = true;

/** Looks for a newer version and tells of it in `updateState$`. In the background, a known result stays there meanwhile. */
export const checkForUpdates = async (_options: { background?: boolean } = {}): Promise<void> => {};

/** Whether a downloaded bundle waits: it can be applied without a network. */
export const isOtaBundleReady = (): boolean => false;

/** Begins to look for updates by itself. Called once. */
export const startUpdateChecks = (): void => {};
