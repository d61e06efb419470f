/*
 * Fetches a release into a `.part` file, checks its size and SHA-256, and only then gives it its
 * final name. `downloadApk` lets callers join a running download; `fetchAndVerify` does the work
 * and compares the request with the persisted `apkDownloadState$` to decide which files on disk
 * can be used. That state is written before the first byte and again after the renaming, which is
 * what makes resuming after a restart possible. `sweepApkCache` reads the same state to know which
 * files to keep.
 */
import { updates } from '#/device/updates';
import { Sha256Hasher } from '#/library/files/pipeline/Sha256Hasher';
import { createLogger } from '#/library/logging/createLogger';
import { persistedDevice$ } from '#/library/storage/persisted';
import { yieldToScreen } from '#/utils/inSteps';
import { pause } from '#/utils/pause';
import { type ApkRelease, installedVersionCode } from './apkSource';

/*
 * Downloads Android packages (APKs) ahead of their installation. An interrupted download resumes where it stopped, also
 * after a restart, and a complete one is not repeated.
 */

const RETRY_PAUSES_MS = [2_000, 5_000, 15_000, 30_000];
/**
 * Free space must exceed the missing bytes by a fifth: 10 MB still to come ask for 12 MB.
 */
const SPACE_FACTOR = 1.2;
const MEGABYTE = 1024 ** 2;

/**
 * A remembered release counts as the same only if all of these fields match. A change in one of
 * them, even just the address, discards the files on disk.
 */
const RELEASE_FIELDS = ['versionCode', 'version', 'abi', 'sha256', 'sizeBytes', 'downloadUrl'] as const;

export type ApkRequest = Pick<ApkRelease, (typeof RELEASE_FIELDS)[number]>;
type OnProgress = (progress: number) => void;

const logger = createLogger('apkDownload');

/** The release that is being downloaded or, if `verified`, is ready to be installed. */
export const apkDownloadState$ = persistedDevice$<(ApkRequest & { verified: boolean }) | null>(
  'apkDownloadState',
  null,
);

/**
 * The fields are picked one by one because a caller may pass a whole release, whose other fields
 * would otherwise be stored too.
 */
const remember = (request: ApkRequest, verified: boolean) => {
  const { versionCode, version, abi, sha256, sizeBytes, downloadUrl } = request;
  apkDownloadState$.set({ versionCode, version, abi, sha256, sizeBytes, downloadUrl, verified });
};

/**
 * The names hold version and ABI but not the digest, so a name alone doesn't prove which release a
 * file belongs to; the remembered state does.
 */
const filesOf = ({ version, abi }: ApkRequest) => {
  const finished = `quorvelane-v${version}-${abi}.apk`;
  return { finished, partial: `${finished}.part` };
};

const { packages } = updates;

const remove = (name: string) => {
  try {
    if (packages.size(name) !== null) packages.remove(name);
  } catch (error) {
    // A file that can't be deleted is only logged, so it stops neither a download nor a sweep.
    logger.warn(`Failed to delete ${name}`, error);
  }
};

/** Retries are in vain after a 4xx status, except 408 (timeout) and 429 (too many requests). */
const isWorthRetrying = (error: unknown) => {
  // A message without a status, such as "Unable to resolve host", gives NaN. `NaN < 500` is false,
  // so the negated test below lets it be retried, whereas `status >= 500` would not.
  const status = Number(/\bHTTP (\d{3})\b/.exec(error instanceof Error ? error.message : String(error))?.[1]);
  return !(status < 500) || status === 408 || status === 429;
};

const checkSpace = (missingBytes: number) => {
  const needed = missingBytes * SPACE_FACTOR;
  const free = packages.freeSpace();
  if (free >= needed) return;
  // Rounding the need up and the free space down keeps the two numbers apart in the message, for
  // example 12 and 11 for 12 and 11.5 MB.
  const [need, have] = [Math.ceil(needed / MEGABYTE), Math.floor(free / MEGABYTE)];
  throw new Error(`Insufficient disk space for the APK update: need ~${need} MB, have ${have} MB`);
};

const fetchRest = async ({ downloadUrl, sizeBytes }: ApkRequest, partial: string, onProgress: OnProgress) => {
  const offset = packages.size(partial) ?? 0;
  if (offset > 0) logger.log(`Resuming APK download at byte ${offset} of ${sizeBytes}`);
  const isWhole = await packages.download(downloadUrl, partial, offset, (bytes) => {
    if (sizeBytes > 0) onProgress(Math.min(bytes / sizeBytes, 1));
  });
  // This message has no status, so an interruption is retried like a lost connection.
  if (!isWhole) throw new Error('APK download was interrupted');
};

const fetchPatiently = async (request: ApkRequest, partial: string, onProgress: OnProgress) => {
  // The list of pauses bounds the loop: the fifth failure finds no pause at index 4 and is thrown.
  for (let attempt = 1; ; attempt++) {
    try {
      return await fetchRest(request, partial, onProgress);
    } catch (error) {
      const wait = RETRY_PAUSES_MS[attempt - 1];
      if (wait === undefined || !isWorthRetrying(error)) throw error;
      logger.warn(`APK download attempt ${attempt} failed; retrying in ${wait}ms`, error);
      await pause(wait);
    }
    // The last bytes may have come before the failure.
    if ((packages.size(partial) ?? -1) >= request.sizeBytes) return;
  }
};

const digest = async (name: string) => {
  const hash = new Sha256Hasher();
  for (const piece of packages.read(name)) {
    hash.update(piece);
    // Hashing a large package in one go would block the screen, so control is handed back after
    // each piece.
    await yieldToScreen();
  }
  return hash.digestHex();
};

/** Says how the file differs from the announced one; undefined if it doesn't. */
const findFault = async ({ sizeBytes, sha256 }: ApkRequest, partial: string) => {
  const size = packages.size(partial) ?? 0;
  // The size is compared first, which spares reading a whole file that can't match.
  if (size !== sizeBytes) return `APK size mismatch: expected ${sizeBytes}, got ${size}`;
  const actual = await digest(partial);
  if (actual !== sha256.toLowerCase()) return `APK sha256 mismatch: expected ${sha256}, got ${actual}`;
};

const fetchAndVerify = async (request: ApkRequest, onProgress: OnProgress): Promise<string> => {
  const { finished, partial } = filesOf(request);
  packages.createFolder();
  const remembered = apkDownloadState$.peek();
  const isKnown = RELEASE_FIELDS.every((field) => remembered?.[field] === request[field]);
  // The size is enough here, because `verified` is set only after the digest has matched.
  if (isKnown && remembered?.verified && packages.size(finished) === request.sizeBytes) {
    onProgress(1);
    return finished;
  }
  remove(finished);
  // A part is continued only if it belongs to this very release and isn't longer than the whole
  // file.
  if (!isKnown || (packages.size(partial) ?? 0) > request.sizeBytes) remove(partial);

  const missingBytes = request.sizeBytes - (packages.size(partial) ?? 0);
  checkSpace(missingBytes);
  // Stored before the first byte: after a restart, a part without this record would be deleted
  // instead of resumed.
  remember(request, false);
  // A part that is complete already goes straight to the check, without a request.
  if (missingBytes > 0) await fetchPatiently(request, partial, onProgress);

  const fault = await findFault(request, partial);
  if (fault) {
    // If the faulty part stayed, the next call would find no bytes missing and fail on the same
    // file again.
    remove(partial);
    apkDownloadState$.set(null);
    throw new Error(fault);
  }
  packages.rename(partial, finished);
  // Marked as verified only after the renaming. If the application stops in between, the finished
  // file is not trusted and is fetched again.
  remember(request, true);
  onProgress(1);
  logger.log(`APK v${request.version} downloaded and verified`);
  return finished;
};

let current: { key: string; file: Promise<string>; listeners: Set<OnProgress> } | null = null;

/** Resolves to the name of the verified file. All who ask for the same release share one download. */
export const downloadApk = (request: ApkRequest, onProgress?: OnProgress): Promise<string> => {
  const key = [request.versionCode, request.abi, request.sha256].join(':');
  if (current?.key === key) {
    if (onProgress) current.listeners.add(onProgress);
    return current.file;
  }
  const listeners = new Set(onProgress && [onProgress]);
  const file = fetchAndVerify(request, (progress) => {
    // The set is read at each report, so a caller who joins later hears of the progress from then
    // on.
    for (const listener of listeners) listener(progress);
  }).finally(() => {
    // By now another release may have taken the slot; its entry must not be cleared.
    if (current?.file === file) current = null;
  });
  // Set before the caller gets control back, so a second call right after the first one finds it.
  current = { key, file, listeners };
  return file;
};

/** Deletes all files but those of a release that is still to be installed. */
export const sweepApkCache = async (): Promise<void> => {
  const names = packages.list();
  if (!names) return;
  const remembered = apkDownloadState$.peek();
  // An installed version code equal to the remembered one is enough: the package has served its
  // purpose.
  const isInstalled = remembered && installedVersionCode() >= remembered.versionCode;
  if (isInstalled) apkDownloadState$.set(null);
  // Both names are kept, since the part may still be resumed. With nothing remembered, all files
  // go.
  const kept = remembered && !isInstalled ? Object.values(filesOf(remembered)) : [];
  for (const name of names) if (!kept.includes(name)) remove(name);
};
