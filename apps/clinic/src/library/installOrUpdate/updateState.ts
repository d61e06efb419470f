import { observable } from '@legendapp/state';
import type { UpdateLevel } from '@quorvelane/domain/clientCapabilities';

/*
 * The state of updates, on phones and in browsers. The checks write it; prompts, settings and menus read it.
 */

/** An available update. */
export type UpdateResult = {
  /** Where it comes from: a store, our own package, a bundle of script code, or the next build of the page. */
  type: 'native' | 'apk' | 'ota' | 'web';
  status: string;
  level: UpdateLevel;
  /** Capabilities that this copy lacks and the update brings. */
  missing: string[];
  shouldForceUpdate: boolean;
  message?: string | null;
  /** The id of the bundle or web build. */
  id?: string;
  humanReadableVersion?: string;
  apk?: {
    versionCode: number;
    downloadUrl: string;
    sha256: string;
    sizeBytes: number;
    releaseNotesUrl: string;
    abi: string;
  };
};

/** How much the last check can be trusted. */
export type CheckFlags = {
  /** A source did not answer. */
  incomplete?: true;
  policyFresh?: boolean;
  policyRequired?: boolean;
};

export type DownloadProgress = {
  state: 'in_progress';
  /** From 0 to 1. */
  progress: number;
  progressDetails?: { loadedBytes: number; totalBytes: number };
};

export type UpdateState =
  | { state: 'idle' }
  | { state: 'check_for_updates_in_progress'; progress: null }
  | ({ state: 'check_for_updates_done'; result: null } & CheckFlags)
  | DownloadProgress
  | ({ state: 'done'; result: UpdateResult } & CheckFlags)
  | { state: 'check_for_updates_error' | 'error'; error: unknown };

/** The state of storing the application's files for use without a network, which only browsers need. */
export type InstallState =
  { state: 'idle' } | DownloadProgress | { state: 'done' } | { state: 'error'; error: unknown };

export const updateState$ = observable<UpdateState>({ state: 'idle' });
export const installState$ = observable<InstallState>({ state: 'idle' });

export const installableResult = (state: UpdateState): UpdateResult | null =>
  state.state === 'done' ? state.result : null;

export const isInstallableUpdate = (state: UpdateState): boolean => installableResult(state) !== null;

export const isUpToDate = (state: UpdateState): boolean => state.state === 'check_for_updates_done';

export const hasUpdateFailed = ({ state }: UpdateState): boolean =>
  state === 'check_for_updates_error' || state === 'error';

export const isUpdateBusy = ({ state }: UpdateState): boolean =>
  state === 'in_progress' || state === 'check_for_updates_in_progress';

/** Describes the running download: of an update or, if there is none, of the files for use without a network. */
export const appDownload = (installState: InstallState | null, updateState: UpdateState | null) => {
  const kind =
    (updateState?.state === 'in_progress' && ('update' as const)) ||
    (installState?.state === 'in_progress' && ('install' as const)) ||
    null;
  const running = kind && ((kind === 'update' ? updateState : installState) as DownloadProgress);
  return {
    isDownloading: kind !== null,
    kind,
    progress: running?.progress ?? 0,
    details: running?.progressDetails ?? null,
  };
};
