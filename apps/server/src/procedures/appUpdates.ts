import type { UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { z } from 'zod';
import { capabilityLevelsOf } from '../updates/capabilityLevels.ts';
import { knownBuildsOf } from '../updates/knownBuilds.ts';
import { updatePolicyOf } from '../updates/updatePolicyOf.ts';
import { router, signedIn } from './base.ts';

export const appUpdatesRouter = router({
  /** Whether the copy that asks can all that this server relies on. What it can is the same on every channel. */
  policy: signedIn
    .input(z.object({ channel: z.string().max(100) }).optional())
    .query(({ ctx: { services, client } }): UpdatePolicy => {
      const supported = client.bundle ? knownBuildsOf(services.store).capabilitiesOf(client.bundle) : undefined;
      return updatePolicyOf(capabilityLevelsOf(services.store).read(), supported);
    }),
});
