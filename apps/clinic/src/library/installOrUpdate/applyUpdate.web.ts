import { settleWithin } from '#/utils/settleWithin';
import { UserFacingError } from '#/utils/UserFacingError';
import { installableResult, updateState$ } from './updateState';
import { applyUpdateWithNewTab } from './web/offlineCacheState';
import { webOta } from './web/webOta';

const SERVER_TIMEOUT_MS = 8_000;

const unreachable = () => new UserFacingError('تحقّق من اتصالك بالإنترنت ثم أعد المحاولة.');

/** Throws where neither a stored build nor the server could answer a reload: the browser's error page would open. */
const makeSureToOpenAgain = async () => {
  if ((await webOta.getVersionState())?.isOfflineReady) return;
  const answer = fetch('/version.json', { cache: 'no-store' }).catch(() => null);
  if (!(await settleWithin(answer, SERVER_TIMEOUT_MS, unreachable))?.ok) throw unreachable();
};

/** Opens the new build in place of this page. */
export const applyUpdate = async (): Promise<void> => {
  const found = updateState$.peek();
  if (!installableResult(found)) return;
  updateState$.set({ state: 'in_progress', progress: 0 });
  try {
    await makeSureToOpenAgain();
    await applyUpdateWithNewTab();
  } finally {
    // The page is still open if the browser warned of unsaved input, and the user chose to stay.
    updateState$.set(found);
  }
};
