import type { Bundle } from '#/device/updates';
import { createLogger } from '#/library/logging/createLogger';
import { updateState$ } from '../updateState';
import { bundles } from './channels';

let stagedId: string | null = null;
let download: (() => Promise<boolean>) | null = null;

/** The bundle that was downloaded since the start, and runs from the next one on. */
export const getStagedBundleId = (): string | null => stagedId;

export const isOtaBundleReady = (): boolean => stagedId !== null;

export const forgetStagedBundle = () => {
  stagedId = null;
};

/** What downloads the bundle that was offered last. */
export const getPendingUpdateFn = () => download;

export const holdBundle = (bundle: Bundle): (() => Promise<boolean>) => {
  download = async () => {
    const isStaged = await bundle.download();
    if (isStaged) stagedId = bundle.id;
    return isStaged;
  };
  return download;
};

/** Messages for the log, and the error that people are told of. */
type Failures = { scope: string; threw: string; refused: string; error?: string };

/** Whether the bundle is here now. Progress and failure stand in `updateState$`. */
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
