import type { ClinicHit } from '@quorvelane/superadmin-db/answers';
import type { OrganizationDto } from '@quorvelane/superadmin-db/tables';
import { z } from 'zod';
import { listInput, listRows } from '../../operators/listing.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';
import { toBuild } from './toBuild.ts';

const fields = { id: 'text', name: 'text', created_at: 'instant', owner_user_id: 'text' } as const;

/** Clinics, each with its first owner. */
const CLINICS = `
  select id, coalesce(name, '') as name, created_at, (
    select user_id from user_organization_associations
    where organization_id = organizations.id and disabled_at is null and roles like '%"owner"%'
    order by created_at, id limit 1
  ) as owner_user_id
  from organizations
`;

export const foundOrganizationsRouter = router({
  search: operator('organizations.search')
    .input(z.object({ term: z.string().max(200) }))
    .query((): { data: ClinicHit[] } => toBuild()),

  list: operator('organizations.list')
    .input(listInput(fields))
    .query(({ ctx: { services, operator: caller }, input }) => {
      const { where = [] } = input;
      const { ids } = caller.clinics;
      const isNarrow = where.some(({ field }) => field === 'id' || field === 'owner_user_id');
      if (!ids && !isNarrow && !caller.checker.can({ on: 'organizations', action: 'list' })) {
        throw new ApiError('FORBIDDEN');
      }
      const inSight = ids ? [{ field: 'id', op: 'in' as const, value: [...ids] }] : [];
      type Row = Omit<OrganizationDto, 'created_at'> & { created_at: string };
      const rows = listRows<Row>(services.store, CLINICS, { ...input, where: [...where, ...inSight] });
      return { data: rows.map((row): OrganizationDto => ({ ...row, created_at: new Date(row.created_at) })) };
    }),
});
