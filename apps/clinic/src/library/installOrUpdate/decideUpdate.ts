import { UPDATE_LEVELS, type UpdateLevel, type UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { compareVersions } from '@quorvelane/domain/compareVersions';

/** An update that one source offers. */
export type UpdateCandidate = {
  type: 'ota' | 'apk' | 'play' | 'appstore';
  /** The source itself demands it. */
  forced: boolean;
  versionCode?: number;
  version?: string;
  bundleId?: string;
  /** Downloaded already: it can be applied without a network. */
  staged?: boolean;
};

export type UpdateDecision = { candidate: UpdateCandidate; level: UpdateLevel; missing: string[] };

export const pushedCapabilities = ({ pushing, missing }: UpdatePolicy): string[] => pushing ?? missing;

/** Whether the candidate brings what this copy lacks. */
export const fixesGap = (
  { type, bundleId, version, versionCode = Number.NaN }: UpdateCandidate,
  policy: UpdatePolicy | null,
): boolean => {
  if (!policy || policy.level === 'none' || policy.missing.length === 0) return false;
  const { ota, store } = policy.satisfiedBy ?? {};
  switch (type) {
    case 'ota':
      return ota?.bundleIds.some((id) => id.toLowerCase() === bundleId?.toLowerCase()) ?? false;
    case 'apk':
      return store?.standalone !== undefined && versionCode >= store.standalone.minVersionCode;
    case 'play':
      return store?.play !== undefined && versionCode >= store.play.minVersionCode;
    case 'appstore':
      return store?.ios !== undefined && version !== undefined && compareVersions(version, store.ios.minVersion) >= 0;
  }
};

const higher = (a: UpdateLevel, b: UpdateLevel) => (UPDATE_LEVELS.indexOf(a) > UPDATE_LEVELS.indexOf(b) ? a : b);

/**
 * Chooses one of the offers, and how urgent it is. One that brings missing capabilities wins, then the newer native
 * build. Without a network, nothing is required that would have to be downloaded first.
 */
export const decideUpdate = (
  candidates: readonly UpdateCandidate[],
  policy: UpdatePolicy | null,
  { online }: { online: boolean },
): UpdateDecision | null => {
  const of = (type: UpdateCandidate['type']) => candidates.find((candidate) => candidate.type === type);
  const [ota, apk, play, appstore] = [of('ota'), of('apk'), of('play'), of('appstore')];
  const isPlayNewer = (play?.versionCode ?? 0) > (apk?.versionCode ?? 0);
  const newestNative = apk && !isPlayNewer ? apk : (play ?? apk);

  const fixing = [ota, apk, play, appstore].find((candidate) => candidate && fixesGap(candidate, policy));
  const candidate = fixing ?? newestNative ?? appstore ?? ota;
  if (!candidate) return null;

  const asked = fixing && policy && policy.level !== 'none' ? policy.level : 'optional';
  const level = higher(asked, candidate.forced ? 'required' : 'optional');
  return {
    candidate,
    level: level === 'required' && !online && !candidate.staged ? 'recommended' : level,
    missing: fixing && policy ? [...pushedCapabilities(policy)] : [],
  };
};

/** How urgent the next web build is. `supported` are the capabilities that it declares. */
export const decideWebUpdate = (
  policy: UpdatePolicy | null,
  supported: readonly string[] | undefined,
): Omit<UpdateDecision, 'candidate'> => {
  const pushed = policy ? pushedCapabilities(policy) : [];
  const isBrought = pushed.length > 0 && pushed.every((capability) => supported?.includes(capability));
  if (!policy || policy.level === 'none' || !isBrought) return { level: 'optional', missing: [] };
  return { level: policy.level, missing: policy.missing.filter((capability) => supported?.includes(capability)) };
};
