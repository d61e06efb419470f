/*
 * Answers the operators' searches and lists of clinics, each limited to what the caller may see.
 * In all three calls `clinics.ids` is null for operators who see every clinic; these need extra
 * rights to browse or to search by name, while the others are held to their own clinics. `list`
 * works on one of two queries, depending on whether the clinics of certain owners are asked for.
 */
import { classifyUserSearchTerm } from '@quorvelane/phone/userSearch';
import type { ClinicHit, DirectoryClinic } from '@quorvelane/superadmin-db/answers';
import type { OrganizationDto } from '@quorvelane/superadmin-db/tables';
import { z } from 'zod';
import { FIRST_OWNER, findClinics, IS_OWNER, listDirectory } from '../../operators/findClinics.ts';
import { listInput, listRows } from '../../operators/listing.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

/**
 * The columns that `list` accepts in its input. Both queries below yield them under these names,
 * so either can stand behind the same filters.
 */
const fields = { id: 'text', name: 'text', created_at: 'instant', owner_user_id: 'text' } as const;

/** Clinics, each with its first owner. */
const CLINICS = `select id, coalesce(name, '') as name, created_at, ${FIRST_OWNER} as owner_user_id from organizations`;

/** One row for each owner of a clinic, for lists of the clinics of certain people. */
const CLINICS_BY_OWNER = `
  select organizations.id, coalesce(name, '') as name, organizations.created_at, owners.user_id as owner_user_id
  from (select user_id, organization_id from user_organization_associations where ${IS_OWNER}) as owners
  join organizations on organizations.id = owners.organization_id
`;

/**
 * The store keeps the time as text; `list` turns it into a `Date` at the end.
 */
type Row = Omit<OrganizationDto, 'created_at'> & { created_at: string };

export const foundOrganizationsRouter = router({
  search: operator('organizations.search')
    .input(z.object({ term: z.string().max(200) }))
    .query(({ ctx: { services, operator: caller }, input }): { data: ClinicHit[] } => {
      const { checker, clinics } = caller;
      // Without the right, the search isn't refused but leaves names out, so a whole contact of an
      // owner still finds the clinic.
      const byName = clinics.ids !== null || checker.can({ on: 'organizations', action: 'search_by_name' });
      return { data: findClinics(services.store, clinics, input.term, { byName, by: 'owners' }) };
    }),

  /** Everything that an operator looks after, page by page; `organizationId` asks for one of them. */
  directory: operator('organizations.directory')
    .input(
      z.object({
        term: z.string().trim().max(200).optional(),
        organizationId: z.uuid().optional(),
        limit: z.int().min(1).max(100),
        offset: z.int().min(0).default(0),
      }),
    )
    .query(({ ctx: { services, operator: caller }, input }): { data: DirectoryClinic[] } => {
      const { checker, clinics } = caller;
      const { term, organizationId } = input;
      // Asking for a single clinic needs no further right. Otherwise a caller who sees everything
      // needs the right to list if there is no term, and the right to search by name if the term
      // is a name; an email as term needs neither.
      if (!clinics.ids && !organizationId) {
        const isByName = term !== undefined && classifyUserSearchTerm(term).kind === 'name';
        if (!term && !checker.can({ on: 'organizations', action: 'list' })) throw new ApiError('FORBIDDEN');
        if (isByName && !checker.can({ on: 'organizations', action: 'search_by_name' }))
          throw new ApiError('FORBIDDEN');
      }
      return { data: listDirectory(services.store, clinics, input) };
    }),

  list: operator('organizations.list')
    .input(listInput(fields))
    .query(({ ctx: { services, operator: caller }, input }) => {
      const { where = [], orderBy = [{ field: 'created_at', direction: 'desc' }] } = input;
      const { ids } = caller.clinics;
      // Tells whether the filter asks for particular values of a column. `eq` with null doesn't
      // count, nor does a range such as `gt`, as both could match clinics that the caller doesn't
      // know of.
      const names = (column: string) =>
        where.some(({ field, op, value }) => field === column && (op === 'in' || (op === 'eq' && value !== null)));
      if (!ids && !names('id') && !names('owner_user_id')) {
        if (!caller.checker.can({ on: 'organizations', action: 'list' })) throw new ApiError('FORBIDDEN');
      }
      // Added to the caller's own filters and not put in their place: asking for a clinic out of
      // sight gives an empty list.
      const inSight = ids ? [{ field: 'id', op: 'in' as const, value: [...ids] }] : [];
      // `CLINICS` knows just the first owner of each clinic, so a filter by its second owner would
      // miss it. `CLINICS_BY_OWNER` has a row for each of them.
      const rows = listRows<Row>(services.store, names('owner_user_id') ? CLINICS_BY_OWNER : CLINICS, {
        ...input,
        where: [...where, ...inSight],
        orderBy,
      });
      // Two of the owners that were asked for may share a clinic.
      const clinics = new Map<string, Row>();
      // The first row of a clinic wins, and a `Map` keeps the order of insertion, so the requested
      // order survives.
      for (const row of rows) if (!clinics.has(row.id)) clinics.set(row.id, row);
      return {
        data: [...clinics.values()].map((row): OrganizationDto => ({ ...row, created_at: new Date(row.created_at) })),
      };
    }),
});
