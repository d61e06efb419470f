import { z } from 'zod';
import { identity } from '#/device/identity';
import { updates } from '#/device/updates';
import { env$ } from '#/library/environment/environment';
import { createLogger } from '#/library/logging/createLogger';

const REQUEST_LIMIT_MS = 10_000;
const ATTEMPTS = 2;

const logger = createLogger('apkSource');

/** What names a file, or leads to one, must not lead anywhere else. */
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

const ask = async (url: string) => {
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

/** The newest package of our own, if it is newer than the installed one. `onFailure`: nobody knows. */
export const checkApkSource = async (
  currentVersionCode: number,
  { onFailure }: { onFailure?: () => void } = {},
): Promise<ApkRelease | null> => {
  const abi = chooseAbi();
  const query = `abi=${encodeURIComponent(abi)}&currentVersionCode=${encodeURIComponent(currentVersionCode)}`;
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    const isLast = attempt === ATTEMPTS;
    try {
      const { ok, status, body } = await ask(`${env$.peek().apiUrl}/apk-updates/latest?${query}`);
      if (status === 204) return null;
      if (ok) {
        const release = releaseSchema.safeParse(body);
        // An old answer, kept somewhere on the way, would demand for ever what is installed already.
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
