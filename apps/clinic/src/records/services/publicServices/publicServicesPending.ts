import { DAY_MS } from '@quorvelane/domain/durations';
import { userMemory } from '#/library/storage/userMemory';
import type { OnboardingServicesSnapshot } from './onboardingServicesMemory';

export const HIDE_PENDING_TTL_MS = 30 * DAY_MS;

/** Whether a clinic's public services are to be hidden, as long as the server has not confirmed it. */
export type PublicServicesIntent = {
  hidden: boolean;
  /** When it was first wished, in milliseconds. */
  since: number;
  /** The services for whose sake the public ones are hidden. */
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

  /** For a wish that has been fulfilled, unless another has taken its place. */
  settle: (userId: string, clinicId: string, hidden: boolean): void => {
    if (memory.get(userId, clinicId)?.hidden === hidden) memory.clear(userId, clinicId);
  },

  /** Those that still hold; others are forgotten. */
  list: (userId: string, now = Date.now()) =>
    memory.clinics(userId).flatMap((organizationId) => {
      const wish = memory.get(userId, organizationId);
      if (wish && now - wish.since <= HIDE_PENDING_TTL_MS) {
        const { hidden, services } = wish;
        return [{ organizationId, hidden, ...(services && { services }) }];
      }
      memory.clear(userId, organizationId);
      return [];
    }),
};
