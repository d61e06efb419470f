/*
 * Builds the database queries for an organization's pending and closed invitations. Each builder
 * takes its arguments first and the database second. Closed invitations are ordered by the time of
 * their last change of status; `nullif` turns an empty time into null, so that `coalesce` falls
 * back to the time of creation.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';

/**
 * With a count of 30 the query for closed invitations asks for up to 31 rows.
 */
export const CLOSED_INVITES_PAGE_SIZE = 30;

const invitesIn = (db: Kysely<ClinicDatabase>) => db.selectFrom('user_organization_invites').selectAll();

export const createBuildPendingInvitesQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    invitesIn(db)
      .where('organization_id', '=', organizationId)
      .where('status', '=', 'pending')
      .orderBy('created_at', 'desc'),
);

/** The latest declined or closed invitations, with one more than `count` to show whether there are older ones. */
export const createBuildClosedInvitesQuery = rememberBuilders(
  (organizationId: string, count: number) => (db: Kysely<ClinicDatabase>) =>
    invitesIn(db)
      .where('organization_id', '=', organizationId)
      .where('status', '=', 'rejected')
      .orderBy(
        ({ fn, val }) => fn.coalesce(fn<string | null>('nullif', ['status_updated_at', val('')]), 'created_at'),
        'desc',
      )
      .limit(count + 1),
);
