/*
 * Copies the open clinic's stored colour into `primaryColor$`, from which the theme derives its
 * palette. The query builder is shared with the hook that reads the same colour for display, so
 * both look at the same row.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useEffect, useMemo, useRef } from 'react';
import { useLiveQuery } from '../data/liveQueries';
import { primaryColor$ } from './themeMode';

export const createBuildClinicColorQuery = (organizationId: string | null) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('organization_preferences')
    .where('organization_id', '=', organizationId ?? '')
    .select('primary_hex_color')
    .limit(1);

/**
 * Draws the application in the colour of the clinic that is open. A colour that somebody is trying out for a clinic
 * without preferences stays.
 */
export const useClinicColor = (organizationId: string | null) => {
  const { data } = useLiveQuery(
    useMemo(() => createBuildClinicColorQuery(organizationId), [organizationId]),
    'organization:color',
  );
  // The clinic whose preferences last set the colour; null while none has.
  const applied = useRef<string | null>(null);
  const preferences = data?.[0];
  // Before the query has answered, a missing row says nothing, so the colour is left alone.
  const isKnown = Boolean(data);
  const color = preferences?.primary_hex_color ?? null;
  const hasPreferences = Boolean(organizationId && preferences);

  useEffect(() => {
    if (!isKnown) return;
    if (hasPreferences) {
      applied.current = organizationId;
      primaryColor$.set(color);
    } else if (applied.current && applied.current !== organizationId) {
      applied.current = null;
      primaryColor$.set(null);
    }
  }, [isKnown, hasPreferences, organizationId, color]);
};
