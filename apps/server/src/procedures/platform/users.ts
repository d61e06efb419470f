import { parseRoles } from '@quorvelane/domain/permissions';
import type { UserMembershipDto } from '@quorvelane/superadmin-db/tables';
import { listInput, listRows } from '../../operators/listing.ts';
import { operator, router } from '../base.ts';

const membershipFields = {
  id: 'text',
  user_id: 'text',
  organization_id: 'text',
  organization_name: 'text',
  disabled_at: 'instant',
  created_at: 'instant',
} as const;

const MEMBERSHIPS = `
  select a.id, a.user_id, a.organization_id, coalesce(o.name, '') as organization_name, a.roles, a.disabled_at,
    a.created_at
  from user_organization_associations a join organizations o on o.id = a.organization_id
`;

type MembershipRow = Omit<UserMembershipDto, 'roles' | 'disabled_at' | 'created_at'> & {
  roles: string | null;
  disabled_at: string | null;
  created_at: string;
};

export const usersRouter = router({
  memberships: operator('users.memberships')
    .input(listInput(membershipFields))
    .query(({ ctx: { services, operator: caller }, input }) => {
      const { ids } = caller.clinics;
      const inSight = ids ? [{ field: 'organization_id', op: 'in' as const, value: [...ids] }] : [];
      const where = [...(input.where ?? []), ...inSight];
      const rows = listRows<MembershipRow>(services.store, MEMBERSHIPS, { ...input, where });
      return {
        data: rows.map(
          ({ roles, disabled_at, created_at, ...row }): UserMembershipDto => ({
            ...row,
            roles: parseRoles(roles) as UserMembershipDto['roles'],
            disabled_at: disabled_at ? new Date(disabled_at) : null,
            created_at: new Date(created_at),
          }),
        ),
      };
    }),
});
