/*
 * Takes stored requests to hide or show public services and sends them again. A status listener
 * reduces each sync status to a small flow, compares it with the previous one, and starts a pass
 * when the connection returns or an upload ends. A pass reads the stored list, checks hide
 * requests against the clinic's own services, and hands over to `setPublicServicesInBackground`.
 */
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import type { SystemStatus } from '#/library/data/syncStatus';
import type { OnboardingServicesSnapshot } from './onboardingServicesMemory';
import { publicServicesPending } from './publicServicesPending';
import { logger, type PublicServicesOptions, setPublicServicesInBackground } from './setPublicServicesInBackground';

type Flow = { connected: boolean; uploading: boolean };

type ResumeOptions = Omit<PublicServicesOptions, 'userId'> & {
  hasOnboardingServices: (clinicId: string, services?: OnboardingServicesSnapshot) => Promise<boolean>;
};

const flowOf = ({ connected, dataFlowStatus }: SystemStatus): Flow => ({
  connected,
  uploading: dataFlowStatus.uploading,
});

/** Whether the server can be reached again, or an upload has just finished. */
export const isResumeTrigger = (previous: Flow | undefined, next: Flow): boolean =>
  (next.connected && !previous?.connected) || (previous?.uploading === true && !next.uploading);

/** Retries the pending requests for all clinics of the user. Resolves once each was tried. */
export const resumePendingHidePublicServices = (
  userId: string,
  { hasOnboardingServices, ...options }: ResumeOptions,
): Promise<boolean[]> => {
  const resume = async ({
    organizationId,
    hidden,
    services,
  }: ReturnType<typeof publicServicesPending.list>[number]) => {
    if (hidden) {
      try {
        if (!(await hasOnboardingServices(organizationId, services))) {
          logger.log("the onboarding's services are gone: not hiding the public services");
          const pending = publicServicesPending.get(userId, organizationId);
          // A newer request may have been stored during the query, so it is read again. Only a
          // hide with the same snapshot is removed; two requests without a snapshot also match, as
          // both stringify to undefined.
          if (pending?.hidden && JSON.stringify(pending.services) === JSON.stringify(services)) {
            publicServicesPending.remove(userId, organizationId);
          }
          return false;
        }
      } catch (error) {
        // Unlike a clear "no", a failed check leaves the request stored, so a later trigger can
        // repeat it.
        logger.warn('checking the onboarding services failed; will try again', error);
        return false;
      }
      // The opposite may have been requested during the query.
      if (!publicServicesPending.get(userId, organizationId)?.hidden) return false;
    }
    // This stores the request again, but `set` keeps the first `since` while `hidden` is
    // unchanged, so retries don't prolong the 30 days.
    return setPublicServicesInBackground(organizationId, hidden, { ...options, userId });
  };
  return Promise.all(publicServicesPending.list(userId).map(resume));
};

/**
 * Retries pending requests now, and whenever the server can be reached again, until the returned function is called.
 */
export const startHidePublicServicesResume = (
  userId: string,
  system: Pick<PowerSyncSystem, 'listenToStatusChange'>,
  options: ResumeOptions,
): (() => void) => {
  const resume = () => {
    if (publicServicesPending.list(userId).length > 0) void resumePendingHidePublicServices(userId, options);
  };
  const ended = new AbortController();
  let previous: Flow | undefined;
  resume();
  system.listenToStatusChange((status) => {
    const next = flowOf(status);
    // With no previous flow, a first status that is already connected counts as a trigger too.
    if (isResumeTrigger(previous, next)) resume();
    previous = next;
  }, ended.signal);
  return () => ended.abort();
};
