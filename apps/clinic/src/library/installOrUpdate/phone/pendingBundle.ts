import type { Bundle } from '#/device/updates';
import { createLogger } from '#/library/logging/createLogger';
import { updateState$ } from '../updateState';
import { bundles } from './channels';

let stagedId: string | null = null;
let download: (() => Promise<boolean>) | null = null;

/** The bundle that was downloaded since the application started, and runs from the next start on. */
export const getStagedBundleId = (): string | null => stagedId;

export const isOtaBundleReady = (): boolean => stagedId !== null;

export const forgetStagedBundle = () => {
  stagedId = null;
};

/** The function that downloads the bundle that was offered last. */
export const getPendingUpdateFn = () => download;

export const holdBundle = (bundle: Bundle): (() => Promise<boolean>) => {
  download = async () => {
    const isStaged = await bundle.download();
    if (isStaged) stagedId = bundle.id;
    return isStaged;
  };
  return download;
};

/** Messages for the log, and `error` for the user. */
type Failures = { scope: string; threw: string; refused: string; error?: string };

/** Downloads a bundle, with progress and failure in `updateState$`. Resolves to whether it is on the device now. */
export const fetchBundle = async (fetch: () => Promise<boolean>, failures: Failures): Promise<boolean> => {
  const { scope, threw, refused, error: failure = 'Bundle download failed' } = failures;
  const logger = createLogger(scope);
  const showProgress = (progress: number) => updateState$.set({ state: 'in_progress', progress });
  const fail = (error: unknown) => updateState$.set({ state: 'check_for_updates_error', error });
  showProgress(0);
  const stopListening = bundles.onProgress(showProgress);
  let isStaged = false;
  try {
    isStaged = await fetch();
  } catch (error) {
    logger.error(threw, error);
    fail(error);
    return false;
  } finally {
    stopListening();
  }
  if (!isStaged) {
    logger.error(refused);
    fail(new Error(failure));
  }
  return isStaged;
};
