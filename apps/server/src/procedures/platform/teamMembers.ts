import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import { z } from 'zod';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { isOwner } from '../../team/owners.ts';
import { removedMembershipsOf } from '../../team/removedMemberships.ts';
import { setMemberDisabled } from '../../team/setMemberDisabled.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';
import { toBuild } from './toBuild.ts';

type Clinics = { data: { orgId: string; name: string }[] };

export const teamMembersRouter = router({
  listClinics: operator('teamMembers.listClinics')
    .input(z.object({}))
    .query((): Clinics => toBuild()),
  searchClinics: operator('teamMembers.searchClinics')
    .input(z.object({ term: z.string().max(200) }))
    .query((): Clinics => toBuild()),
  listMembers: operator('teamMembers.listMembers')
    .input(z.object({ orgId: z.uuid() }))
    .query((): { data: ClinicMember[] } => toBuild()),
  setMemberDisabled: operator('teamMembers.setMemberDisabled')
    .input(z.object({ orgId: z.uuid(), membershipId: z.uuid(), disabled: z.boolean() }))
    .mutation(({ ctx: { services, operator: caller }, input: { orgId, membershipId, disabled } }): void =>
      services.store.transaction(() => {
        const { rows, store } = services;
        const [membership] = rows.find('user_organization_associations', { id: membershipId, organization_id: orgId });
        if (!membership?.user_id || removedMembershipsOf(store).has(membership)) throw new ApiError('NOT_FOUND');
        if (isOwner(membership)) throw new ApiError('FORBIDDEN', {}, 'لا تُعطَّل عضويّة مالك العيادة من هنا ولا تُفعَّل.');
        if (disabled === (membership.disabled_at !== null)) return;
        setMemberDisabled(services, { userId: caller.userId, isOperator: true }, membership, disabled);
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'teamMembers.setMemberDisabled',
          target: membership.user_id,
          reason: null,
          details: { organizationId: orgId, membershipId, disabled },
        });
      }),
    ),
});
