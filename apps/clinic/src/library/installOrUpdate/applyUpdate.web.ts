import { settleWithin } from '#/utils/settleWithin';
import { UserFacingError } from '#/utils/UserFacingError';
import { installableResult, updateState$ } from './updateState';
import { applyUpdateWithNewTab } from './web/offlineCacheState';
import { webOta } from './web/webOta';

const SERVER_TIMEOUT_MS = 8_000;

const unreachable = () => new UserFacingError('تحقّق من اتصالك بالإنترنت ثم أعد المحاولة.');

/** Where no build is kept, a reload without the server would leave the browser's own page in place of the clinic. */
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
    // Still here where something was typed meanwhile and the browser was told to stay.
    updateState$.set(found);
  }
};
