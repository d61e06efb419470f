/*
 * Reads the open clinic's colour live, suspending until the first answer, and passes on only what
 * can be parsed as a colour.
 */
import { useMemo } from 'react';
import { hexToRgb } from '#/utils/colorMaths';
import { useLiveSuspenseQuery } from '../data/liveQueries';
import { useNullableOrganization } from '../user/organizationContext';
import { createBuildClinicColorQuery } from './useClinicColor';

/** The colour that the open clinic has chosen; null for the application's own. */
export const useOrganizationPrimaryColor = (): string | null => {
  const { organizationId } = useNullableOrganization();
  // Memoized, so that the query function changes only with the clinic.
  const build = useMemo(() => createBuildClinicColorQuery(organizationId), [organizationId]);
  const { data } = useLiveSuspenseQuery(build, 'organization:color');
  const color = data[0]?.primary_hex_color;
  // Text that is no valid colour counts as none chosen.
  return color && hexToRgb(color) ? color : null;
};
