import { z } from 'zod';
import { identity } from '#/device/identity';
import { updates } from '#/device/updates';
import { env$ } from '#/library/environment/environment';
import { createLogger } from '#/library/logging/createLogger';

const REQUEST_LIMIT_MS = 10_000;
const ATTEMPTS = 2;

const logger = createLogger('apkSource');

/** `version` becomes part of a file's name, and `downloadUrl` is opened: so neither may hold just anything. */
const releaseSchema = z.looseObject({
  version: z.string().regex(/^[\w.+-]{1,100}$/),
  versionCode: z.number(),
  downloadUrl: z.string().regex(/^https?:\/\//i),
  sha256: z.string(),
  sizeBytes: z.number(),
  releaseNotesUrl: z.string(),
  mandatory: z.boolean(),
});

export type ApkRelease = z.infer<typeof releaseSchema> & { abi: string };

/** The number by which Android tells a newer application from an older one. */
export const installedVersionCode = (): number => Number.parseInt(identity.build, 10) || 0;

const chooseAbi = () => ['arm64-v8a', 'armeabi-v7a'].find((abi) => updates.packages.abis.includes(abi)) ?? 'universal';

const fetchJson = async (url: string) => {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), REQUEST_LIMIT_MS);
  try {
    const response = await fetch(url, { headers: { Accept: 'application/json' }, signal: limit.signal });
    const hasBody = response.ok && response.status !== 204;
    return { ok: response.ok, status: response.status, body: hasBody ? await response.json() : null };
  } finally {
    clearTimeout(timer);
  }
};

/** The newest release in our own feed, if it is newer than the installed one. `onFailure`: there was no answer. */
export const checkApkSource = async (
  currentVersionCode: number,
  { onFailure }: { onFailure?: () => void } = {},
): Promise<ApkRelease | null> => {
  const abi = chooseAbi();
  const query = `abi=${encodeURIComponent(abi)}&currentVersionCode=${encodeURIComponent(currentVersionCode)}`;
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    const isLast = attempt === ATTEMPTS;
    try {
      const { ok, status, body } = await fetchJson(`${env$.peek().apiUrl}/apk-updates/latest?${query}`);
      if (status === 204) return null;
      if (ok) {
        const release = releaseSchema.safeParse(body);
        // A proxy may answer from its cache, with a release that is installed already.
        if (release.success) return release.data.versionCode > currentVersionCode ? { ...release.data, abi } : null;
        logger.warn('APK source response failed shape validation', body);
        break;
      }
      if (status < 500 || isLast) {
        logger.warn(`APK source returned ${status}; treating as no-update`);
        break;
      }
      logger.warn(`APK source returned ${status}, retrying`);
    } catch (error) {
      logger.warn(isLast ? 'APK source check exhausted retries' : 'APK source check failed, retrying', error);
    }
  }
  onFailure?.();
  return null;
};
