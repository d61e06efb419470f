import { banFormSchema, unbanFormSchema } from '@quorvelane/superadmin-db/bans';
import { z } from 'zod';
import { operator, router } from '../base.ts';
import { toBuild } from './toBuild.ts';

const user = z.object({ userId: z.uuid() });
const clinic = z.object({ organizationId: z.uuid() });

export const userBansRouter = router({
  ban: operator('users.ban')
    .input(user.extend(banFormSchema.shape))
    .mutation((): void => toBuild()),
  unban: operator('users.unban')
    .input(user.extend(unbanFormSchema.shape))
    .mutation((): void => toBuild()),
});

export const organizationBansRouter = router({
  activeBans: operator('organizations.activeBans')
    .input(z.object({ organizationIds: z.array(z.uuid()).max(1000) }))
    .query((): { data: { organizationId: string }[] } => toBuild()),
  ban: operator('organizations.ban')
    .input(clinic.extend(banFormSchema.shape))
    .mutation((): void => toBuild()),
  unban: operator('organizations.unban')
    .input(clinic.extend(unbanFormSchema.shape))
    .mutation((): void => toBuild()),
});
