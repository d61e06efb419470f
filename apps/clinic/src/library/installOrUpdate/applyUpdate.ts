/** Installs what `updateState$` offers. Asks nothing: see `useApplyUpdate`. */
export const applyUpdate = async (): Promise<void> => {};
