import { PLATFORM_ROLES, type PlatformRole } from '@quorvelane/domain/platformPermissions';
import { z } from 'zod';
import { REASON_LENGTH } from './reasonLength.ts';

/** The form that changes an operator's roles. Somebody without any role is no longer an operator. */
export const adminRolesFormSchema = z.object({
  roles: z.array(z.enum(PLATFORM_ROLES)),
  reason: z.string().trim().min(1, 'اذكر سبب التغيير').max(REASON_LENGTH.max),
});

export const ADMIN_ROLES_FORM_DEFAULTS: { roles: PlatformRole[]; reason: string } = { roles: [], reason: '' };
