import { MEMBER_ROLES } from '@quorvelane/domain/permissions';
import { z } from 'zod';
import { setDisabledAs, setRolesAs } from '../team/judgedChanges.ts';
import { member, router } from './base.ts';

export const teamMembersRouter = router({
  setRoles: member()
    .input(z.object({ membershipId: z.string(), roles: z.array(z.enum(MEMBER_ROLES)) }))
    .mutation(({ ctx: { services, member: actor }, input: { membershipId, roles } }) =>
      setRolesAs(services, actor, membershipId, roles),
    ),
  setMemberDisabled: member('team_members.delete')
    .input(z.object({ membershipId: z.string(), disabled: z.boolean() }))
    .mutation(({ ctx: { services, member: actor }, input: { membershipId, disabled } }) =>
      setDisabledAs(services, actor, membershipId, disabled),
    ),
});
