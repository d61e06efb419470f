import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import { z } from 'zod';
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
    .mutation((): void => toBuild()),
});
