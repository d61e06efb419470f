import { installableResult, updateState$ } from './updateState';
import { applyUpdateWithNewTab } from './web/offlineCacheState';

/** Opens the new build in place of this page. */
export const applyUpdate = async (): Promise<void> => {
  const found = updateState$.peek();
  if (!installableResult(found)) return;
  updateState$.set({ state: 'in_progress', progress: 0 });
  try {
    await applyUpdateWithNewTab();
  } finally {
    // Still here where something was typed meanwhile and the browser was told to stay.
    updateState$.set(found);
  }
};
