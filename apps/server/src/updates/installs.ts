import { DISTRIBUTION_VARIANTS, type DistributionVariant } from '@quorvelane/domain/clientCapabilities';
import { compareVersions } from '@quorvelane/domain/compareVersions';
import { DAY_SECONDS } from '@quorvelane/domain/durations';
import type { CapabilityRelease, CountByVariant } from '@quorvelane/superadmin-db/answers';
import type { SignedInClients } from '../auth/sessions.ts';
import type { Services } from '../services.ts';
import { capabilitiesOfClient } from './capabilitiesOfClient.ts';

export const WINDOW_DAYS = 30;

/** Copies of one build. A device counts once for each account that is signed in there. */
export type Installs = Omit<SignedInClients, 'variant'> & {
  variant: DistributionVariant;
  /** Undefined for a build that nobody knows. */
  capabilities: readonly string[] | undefined;
};

/** The copies that have called within the last `WINDOW_DAYS`, as they last described themselves. */
export const readInstalls = ({ accounts, store }: Pick<Services, 'accounts' | 'store'>): Installs[] =>
  accounts.listClients(Math.floor(Date.now() / 1000) - WINDOW_DAYS * DAY_SECONDS).map((client) => ({
    ...client,
    variant: DISTRIBUTION_VARIANTS.find((variant) => variant === client.variant) ?? 'other',
    capabilities: capabilitiesOfClient(store, client),
  }));

export const countInstalls = (installs: readonly Installs[]): number =>
  installs.reduce((sum, { sessions }) => sum + sessions, 0);

export const usersOf = (installs: readonly Installs[]): string[] => [
  ...new Set(installs.flatMap(({ userIds }) => userIds)),
];

export const countByVariant = (installs: readonly Installs[]): CountByVariant => {
  const counts: CountByVariant = {};
  for (const { variant, sessions } of installs) counts[variant] = (counts[variant] ?? 0) + sessions;
  return counts;
};

export const lackingIn = (installs: readonly Installs[], capability: string): Installs[] =>
  installs.filter(({ capabilities }) => capabilities && !capabilities.includes(capability));

/**
 * How each variant comes by a capability. Browsers get what this server has. It publishes nothing for phones: what
 * their stores offer shows only in the phones that have it.
 */
export const releasesOf = (installs: readonly Installs[], capability: string): CapabilityRelease[] => {
  const lacking = countByVariant(lackingIn(installs, capability));
  const isThere = (variant: DistributionVariant) =>
    variant === 'web' || installs.some((install) => install.variant === variant);
  return DISTRIBUTION_VARIANTS.filter(isThere).map((variant): CapabilityRelease => {
    if (variant === 'web') return { variant, otaBundles: 0, unfixable: 0 };
    const [first] = installs
      .filter((install) => install.variant === variant && install.capabilities?.includes(capability))
      .sort(
        (one, other) =>
          compareVersions(one.version ?? '', other.version ?? '') || Number(one.build) - Number(other.build),
      );
    if (!first || variant === 'other') return { variant, otaBundles: 0, unfixable: lacking[variant] ?? 0 };
    const store = {
      minVersion: first.version ?? undefined,
      minBuildNumber: Number(first.build) || undefined,
      reachedDevices: true,
    };
    return { variant, store, otaBundles: 0, unfixable: 0 };
  });
};
