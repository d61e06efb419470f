/*
 * Watches the clinic's country and currencies in the database and passes them on as the basis of
 * the suggested prices. The basis is worked out anew at each render, so rows that arrive after the
 * wait is over still replace the fallbacks.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useEffect, useState } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { suggestionBasis } from './suggestions';

/**
 * After this the form goes on with what is known, even if that is nothing.
 */
const LONGEST_WAIT_MS = 10_000;

const createBuildClinicCountryQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db.selectFrom('organizations').where('id', '=', organizationId).select('country'),
);

const createBuildClinicCurrenciesQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('organization_preferences')
      .where('organization_id', '=', organizationId)
      .select('enabled_currencies'),
);

/** The clinic's country and currencies. Its rows may still be on their way, and are awaited for a while. */
export const useSuggestionBasis = (organizationId: string) => {
  const { data: organizationRows } = useLiveQuery(createBuildClinicCountryQuery(organizationId), 'onboarding:country');
  const { data: preferencesRows } = useLiveQuery(
    createBuildClinicCurrenciesQuery(organizationId),
    'onboarding:currencies',
  );
  const [waitedOut, setWaitedOut] = useState(false);
  // The timer starts once, on mounting, and isn't stopped by the rows' arrival, after which it no
  // longer matters. The cleanup keeps it from firing after unmounting.
  useEffect(() => {
    const timer = setTimeout(() => setWaitedOut(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  return suggestionBasis({ organizationRows, preferencesRows, waitedOut });
};
