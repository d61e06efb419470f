import { DAY_MS } from '@quorvelane/domain/durations';
import { userMemory } from '#/library/storage/userMemory';
import type { OnboardingServicesSnapshot } from './onboardingServicesMemory';

export const HIDE_PENDING_TTL_MS = 30 * DAY_MS;

/** The request to hide or show a clinic's public services, kept until the server has confirmed it. */
export type PublicServicesIntent = {
  hidden: boolean;
  /** The time of the first request, in milliseconds. */
  since: number;
  /** The clinic's own services that replace the public ones. */
  services?: OnboardingServicesSnapshot;
};

const isIntent = (value: unknown): value is PublicServicesIntent => {
  const { hidden, since } = (value ?? {}) as Partial<PublicServicesIntent>;
  return typeof hidden === 'boolean' && typeof since === 'number';
};

const memory = userMemory('publicServicesPending', isIntent);

export const publicServicesPending = {
  get: memory.get,
  remove: memory.clear,

  set: (
    userId: string,
    clinicId: string,
    hidden: boolean,
    now = Date.now(),
    services?: OnboardingServicesSnapshot,
  ): void => {
    const known = memory.get(userId, clinicId);
    const same = known?.hidden === hidden ? known : undefined;
    const relied = hidden ? (services ?? same?.services) : undefined;
    memory.set(userId, clinicId, { hidden, since: same?.since ?? now, ...(relied && { services: relied }) });
  },

  /** Removes a request that was carried out, unless the opposite has been requested since. */
  settle: (userId: string, clinicId: string, hidden: boolean): void => {
    if (memory.get(userId, clinicId)?.hidden === hidden) memory.clear(userId, clinicId);
  },

  /** The requests that are still valid; expired ones are removed. */
  list: (userId: string, now = Date.now()) =>
    memory.clinics(userId).flatMap((organizationId) => {
      const pending = memory.get(userId, organizationId);
      if (pending && now - pending.since <= HIDE_PENDING_TTL_MS) {
        const { hidden, services } = pending;
        return [{ organizationId, hidden, ...(services && { services }) }];
      }
      memory.clear(userId, organizationId);
      return [];
    }),
};
