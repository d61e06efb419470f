import { refusalCode } from '#/library/api/refusalCode';
import { trpc } from '#/library/api/trpc';
import { createLogger } from '#/library/logging/createLogger';
import { effectiveUserId$ } from '#/library/session/state';
import { pause } from '#/utils/pause';
import { onboardingServicesSnapshot } from './onboardingServicesMemory';
import { publicServicesPending } from './publicServicesPending';

export const logger = createLogger('hidePublicServices');

/** The pauses before each attempt, about two minutes in all. */
export const HIDE_PUBLIC_SERVICES_DELAYS_MS = [0, 1000, 2000, 4000, 8000, 15_000, 30_000, 60_000];

/** Resolves to false if the server can't do it yet, because the clinic's own services haven't been uploaded. */
const defaultCall = async (organizationId: string, hidden: boolean): Promise<boolean> =>
  hidden
    ? (await trpc.onboarding.hidePublicServices.mutate({ organizationId })).hidden
    : (await trpc.onboarding.showPublicServices.mutate({ organizationId })).shown;

export type PublicServicesOptions = {
  /** The user who requests it. With it, the request is stored, and retried after a restart. */
  userId?: string;
  call?: typeof defaultCall;
  delaysMs?: readonly number[];
};

/** A clinic's state in this run of the application. */
type Known = { wanted: boolean; confirmed?: boolean; attempt?: Promise<boolean> };
const clinics = new Map<string, Known>();

const isNotAllowed = (error: unknown) => refusalCode(error) === 'FORBIDDEN';

const attempt = async (
  clinicId: string,
  known: Known,
  { userId, call = defaultCall, delaysMs = HIDE_PUBLIC_SERVICES_DELAYS_MS }: PublicServicesOptions,
): Promise<boolean> => {
  for (const delay of delaysMs) {
    if (delay > 0) await pause(delay);
    // Another user who has signed in since might be refused, and the request would be dropped.
    if (userId && effectiveUserId$.peek() !== userId) return false;
    const hidden = known.wanted;
    try {
      if (!(await call(clinicId, hidden)) || known.wanted !== hidden) continue;
      known.confirmed = hidden;
      if (userId) publicServicesPending.settle(userId, clinicId, hidden);
      return true;
    } catch (error) {
      if (isNotAllowed(error)) {
        logger.warn("not allowed to change the clinic's public services");
        if (userId) publicServicesPending.remove(userId, clinicId);
        return false;
      }
      logger.log('changing the public services failed; retrying', error);
    }
  }
  logger.log('public services not changed yet: will try again on the next sync or app start');
  return false;
};

/**
 * Hides the services that all clinics share from a clinic's lists, or shows them again, in the background. Requests
 * that the server hasn't confirmed stay stored on the device, and `startHidePublicServicesResume` retries them.
 */
export const setPublicServicesInBackground = (
  clinicId: string,
  hidden: boolean,
  options: PublicServicesOptions = {},
): Promise<boolean> => {
  const { userId } = options;
  if (userId) {
    const services = hidden ? onboardingServicesSnapshot(userId, clinicId) : undefined;
    publicServicesPending.set(userId, clinicId, hidden, Date.now(), services);
  }
  const known = clinics.get(clinicId) ?? { wanted: hidden };
  clinics.set(clinicId, known);
  if (known.wanted !== hidden) known.confirmed = undefined;
  known.wanted = hidden;
  if (known.attempt) return known.attempt;
  if (known.confirmed === hidden) {
    if (userId) publicServicesPending.settle(userId, clinicId, hidden);
    return Promise.resolve(true);
  }
  known.attempt = attempt(clinicId, known, options).finally(() => {
    known.attempt = undefined;
  });
  return known.attempt;
};

export const hidePublicServicesInBackground = (clinicId: string, options?: PublicServicesOptions) =>
  setPublicServicesInBackground(clinicId, true, options);

export const showPublicServicesInBackground = (clinicId: string, options?: PublicServicesOptions) =>
  setPublicServicesInBackground(clinicId, false, options);
