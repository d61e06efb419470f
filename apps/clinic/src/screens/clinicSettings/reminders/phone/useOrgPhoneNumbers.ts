/*
 * Gives the clinic's phone numbers from the local database, corrected by what was verified on this
 * device. useKeepVerified writes into a shared observable, and useOrgPhoneNumbers merges that list
 * over the live query's rows. An entry stops having an effect once its own row is verified too.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';

export type OrgPhoneNumber = {
  id: string;
  /** "+963944123456" */
  value: string;
  /**
   * True as soon as either the stored row or verifiedHere$ says so.
   */
  isVerified: boolean;
};

/**
 * The observable is shared by all clinics opened in the app, so each entry records its own.
 */
type VerifiedHere = Pick<OrgPhoneNumber, 'id' | 'value'> & { organizationId: string };

/** Numbers that were just verified on this device: their rows say so only after the next sync. */
export const verifiedHere$ = observable<VerifiedHere[]>([]);

/**
 * Puts the number first and removes an older entry with the same id, so an id occurs at most once.
 */
export const useKeepVerified = () => {
  const { organizationId } = useOrganization();
  return ({ id, value }: Pick<OrgPhoneNumber, 'id' | 'value'>) =>
    verifiedHere$.set((known) => [{ id, value, organizationId }, ...known.filter((number) => number.id !== id)]);
};

const createBuildOrgPhoneNumbersQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('org_phone_numbers')
    .select(['id', 'value', 'verified_at'])
    .where('organization_id', '=', organizationId)
    // Unverified numbers come last: SQLite sorts null below all values.
    .orderBy('verified_at', 'desc')
    .orderBy('created_at');

/** The clinic's own numbers: verified ones first, the latest of them at the top. */
export const useOrgPhoneNumbers = () => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildOrgPhoneNumbersQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'organization:phone-numbers');
  const verifiedHere = useValue(verifiedHere$);
  const numbers = useMemo(() => {
    // Rows without a value are dropped, as there would be nothing to show or call.
    const stored = (data ?? []).flatMap(({ id, value, verified_at }): OrgPhoneNumber[] =>
      value ? [{ id, value, isVerified: Boolean(verified_at) }] : [],
    );
    // Only entries of the open clinic that are still ahead of their rows. With A stored as
    // verified, B as unverified and B in verifiedHere, ahead is [B] and the result is B, A, both
    // verified.
    const ahead = verifiedHere.filter(
      (number) =>
        number.organizationId === organizationId &&
        !stored.some(({ id, isVerified }) => id === number.id && isVerified),
    );
    return [
      ...ahead.map(({ id, value }) => ({ id, value, isVerified: true })),
      ...stored.filter(({ id }) => !ahead.some((number) => number.id === id)),
    ];
  }, [data, verifiedHere, organizationId]);
  // An empty result counts as loaded; only undefined means that the query has not answered yet.
  return { numbers, isLoaded: data !== undefined };
};
