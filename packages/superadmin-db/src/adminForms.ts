import { PLATFORM_ROLES, type PlatformRole } from '@quorvelane/domain/platformPermissions';
import { z } from 'zod';
import { REASON_LENGTH } from './reasonLength.ts';

/** What is filled in where an operator's roles change. Without any role, somebody no longer runs the service. */
export const adminRolesFormSchema = z.object({
  roles: z.array(z.enum(PLATFORM_ROLES)),
  reason: z.string().trim().min(1, 'اذكر سبب التغيير').max(REASON_LENGTH.max),
});

export const ADMIN_ROLES_FORM_DEFAULTS: { roles: PlatformRole[]; reason: string } = { roles: [], reason: '' };
