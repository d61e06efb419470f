import type { UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { z } from 'zod';
import { capabilitiesOfClient } from '../updates/capabilitiesOfClient.ts';
import { capabilityLevelsOf } from '../updates/capabilityLevels.ts';
import { updatePolicyOf } from '../updates/updatePolicyOf.ts';
import { router, signedIn } from './base.ts';

export const appUpdatesRouter = router({
  /** Whether the calling build has the capabilities that this server relies on. They are the same on every channel. */
  policy: signedIn
    .input(z.object({ channel: z.string().max(100) }).optional())
    .query(({ ctx: { services, client } }): UpdatePolicy => {
      const levels = capabilityLevelsOf(services.store).read();
      return updatePolicyOf(levels, capabilitiesOfClient(services.store, client));
    }),
});
