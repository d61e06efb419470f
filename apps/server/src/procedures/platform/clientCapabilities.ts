import { CLIENT_CAPABILITIES, type ClientCapability, UPDATE_LEVELS } from '@quorvelane/domain/clientCapabilities';
import type { CapabilityList, LaggingInstalls } from '@quorvelane/superadmin-db/answers';
import { z } from 'zod';
import { operator, router } from '../base.ts';
import { toBuild } from './toBuild.ts';

const token = z.enum(Object.keys(CLIENT_CAPABILITIES) as ClientCapability[]);
const change = z.object({ token, reason: z.string().trim().min(3).max(1000) });

export const clientCapabilitiesRouter = router({
  list: operator('clientCapabilities.list').query((): CapabilityList => toBuild()),
  lagging: operator('clientCapabilities.lagging')
    .input(z.object({ token }))
    .query((): LaggingInstalls[] => toBuild()),
  setOverride: operator('clientCapabilities.setOverride')
    .input(change.extend({ level: z.enum(UPDATE_LEVELS) }))
    .mutation((): void => toBuild()),
  clearOverride: operator('clientCapabilities.clearOverride')
    .input(change)
    .mutation((): void => toBuild()),
});
