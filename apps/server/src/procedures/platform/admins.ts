import {
  allPlatformPermissions,
  PLATFORM_ROLE_DEFAULTS,
  type PlatformRole,
} from '@quorvelane/domain/platformPermissions';
import type { AdminCandidate, PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import { z } from 'zod';
import { operator, router } from '../base.ts';
import { toBuild } from './toBuild.ts';

const reason = z.string().trim().min(1).max(1000);
const permission = z
  .object({ on: z.string(), action: z.string() })
  .refine((pair) => allPlatformPermissions.some(({ on, action }) => on === pair.on && action === pair.action));
const target = z.object({ userId: z.uuid(), reason });
const search = z.object({ term: z.string().max(200).optional() });

export const adminsRouter = router({
  list: operator('admins.list')
    .input(search)
    .query((): { data: PlatformAdmin[] } => toBuild()),
  searchCandidates: operator('admins.searchCandidates')
    .input(search)
    .query((): { data: AdminCandidate[] } => toBuild()),
  setRoles: operator('admins.setRoles')
    .input(target.extend({ roles: z.array(z.enum(Object.keys(PLATFORM_ROLE_DEFAULTS) as PlatformRole[])) }))
    .mutation((): void => toBuild()),
  setOverride: operator('admins.setOverride')
    .input(target.extend({ permission, effect: z.enum(['allow', 'deny']) }))
    .mutation((): void => toBuild()),
  clearOverride: operator('admins.clearOverride')
    .input(target.extend({ permission }))
    .mutation((): void => toBuild()),
});
