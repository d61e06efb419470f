import { userSetting$ } from '#/library/storage/userSetting';
import type { ResourcesDraft, ResourcesDrafts } from '../steps/resourcesDraft';

const remembered$ = userSetting$<Record<string, ResourcesDraft>>('onboarding.resources', {});

/** Drafts outlast a reload: phones drop pages in the background, and going back must not bring removed chairs back. */
export const resourcesDrafts: ResourcesDrafts = {
  get: (organizationId) => remembered$.peek()[organizationId],
  set: (organizationId, draft) => remembered$.set({ ...remembered$.peek(), [organizationId]: draft }),
};

export const forgetResourcesDrafts = () => remembered$.set({});
