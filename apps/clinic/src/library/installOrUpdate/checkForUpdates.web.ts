import { MINUTE_MS } from '@quorvelane/domain/durations';
import { appState } from '#/device/appState';
import { identity } from '#/device/identity';
import { createLogger } from '../logging/createLogger';
import { authenticatedAppReady$ } from '../startup/authenticatedAppReady';
import { channel$, resolveChannel } from './channel';
import { decideWebUpdate } from './decideUpdate';
import { RECHECK_INTERVAL_MS, refreshUpdatePolicy } from './updatePolicy';
import { installableResult, isUpdateBusy, type UpdateState, updateState$ } from './updateState';
import { checkForUpdatesNow, switchServiceWorkerChannel, webOta } from './web/webOta';
import type { VersionState, WebBuild } from './web/webOtaClient';

const LOOK_EVERY_MS = MINUTE_MS;
/** The pause after a check without an answer: a computer that wakes up has no network yet. */
const RETRY_AFTER_MS = 15 * MINUTE_MS;

const logger = createLogger('checkForUpdates');

/** Without a service worker, every load of the page brings the newest build. */
export const canCheckForUpdatesManually = Boolean(globalThis.navigator?.serviceWorker);
export const requiredUpdateRechecks = true;

let nextCheckAt = 0;

/** The id of the newest build whose files the service worker has stored completely. */
let wholeBuild: string | undefined;
const noteWholeBuild = (kept?: VersionState) => {
  wholeBuild = kept?.isOfflineReady ? kept.buildId : undefined;
};

/** Whether the new build is stored completely, and so opens without a network, too. */
export const isOtaBundleReady = (): boolean => {
  const id = installableResult(updateState$.peek())?.id;
  return id !== undefined && id === wholeBuild;
};

/** The newest build at the server; null where the service worker or the server didn't answer. */
const findNewestBuild = async (): Promise<WebBuild | null> => {
  let newest: WebBuild | null = null;
  const stopListening = webOta.on('CHECK_COMPLETE', (answer) => {
    if (answer?.ok !== false) newest = answer ?? null;
  });
  const isAnswered = await checkForUpdatesNow();
  stopListening();
  return isAnswered ? newest : null;
};

/** The state after a check without an answer. It is an error only if the user asked for the check. */
const withoutAnswer = (known: UpdateState, background: boolean): UpdateState => {
  if (known.state === 'done') return { ...known, incomplete: true };
  if (background) return { state: 'check_for_updates_done', result: null, incomplete: true };
  return {
    state: 'check_for_updates_error',
    error: new Error('The service worker could not ask for the newest build'),
  };
};

const describeNewest = async ({ buildId, capabilities }: WebBuild): Promise<UpdateState> => {
  if (!buildId || buildId === identity.bundle) return { state: 'check_for_updates_done', result: null };
  const { policy, fresh } = await refreshUpdatePolicy(resolveChannel());
  const { level, missing } = decideWebUpdate(policy, capabilities);
  // The answer goes to `noteWholeBuild`: the new build may be stored already.
  await webOta.getVersionState();
  logger.log('update decision', { buildId, level, missing });
  return {
    state: 'done',
    result: { type: 'web', status: 'UPDATE', id: buildId, level, missing, shouldForceUpdate: level === 'required' },
    policyFresh: fresh,
    policyRequired: policy?.level === 'required',
  };
};

/** Looks for a newer build and tells of it in `updateState$`. In the background, a known one stays there meanwhile. */
export const checkForUpdates = async ({ background = false }: { background?: boolean } = {}): Promise<void> => {
  logger.log('started checking for updates');
  if (!authenticatedAppReady$.peek()) return;
  nextCheckAt = Date.now() + RECHECK_INTERVAL_MS;
  const known = updateState$.peek();
  if (!background || !installableResult(known)) {
    updateState$.set({ state: 'check_for_updates_in_progress', progress: null });
  }
  const newest = await findNewestBuild();
  if (!newest) nextCheckAt = Date.now() + RETRY_AFTER_MS;
  updateState$.set(newest ? await describeNewest(newest) : withoutAnswer(known, background));
};

/** All tabs hear of a chosen channel, but only the one in which it was chosen switches the service worker. */
const followChannel = () => {
  let current = resolveChannel();
  channel$.onChange(async () => {
    const chosen = resolveChannel();
    const before = current;
    current = chosen;
    if (chosen === before || !globalThis.document?.hasFocus()) return;
    const result = await switchServiceWorkerChannel(chosen).catch((error) => {
      logger.warn('The channel could not be changed', error);
      return 'failed';
    });
    if (result === 'failed') channel$.set(before);
  });
};

/**
 * Begins to look for a newer build by itself: now, and every few hours as long as somebody looks at this tab. Those in
 * the background ask when somebody comes back to them.
 */
export const startUpdateChecks = (): void => {
  const check = () => checkForUpdates({ background: true });
  const checkWhenDue = () => {
    const isDue = Date.now() >= nextCheckAt;
    if (isDue && appState.current() === 'active' && !isUpdateBusy(updateState$.peek())) void check();
  };
  appState.subscribe(checkWhenDue);
  // No event says that a computer has woken up.
  setInterval(checkWhenDue, LOOK_EVERY_MS);
  webOta.on('VERSION_STATE', noteWholeBuild);
  followChannel();
  void check();
};
