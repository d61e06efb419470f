import { Constants } from '@quorvelane/domain/enums';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { useMutation } from '@tanstack/react-query';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useLiveSuspenseQuery, useSystem } from '../../library/data/liveQueries';
import { useOrganization } from '../../library/user/organizationContext';
import { saveOrganizationPreferences } from '../../library/user/saveOrganizationPreferences';
import type { ToothNumberingSystem } from './toothIds';

const SYSTEMS = Constants.public.Enums.tooth_numbering_system;

export const createBuildToothNumberingSystemQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('organization_preferences')
    .select('tooth_numbering_system')
    .where('organization_id', '=', organizationId);

type Stored = { tooth_numbering_system: string | null } | undefined;

export const toothNumberingSystemOf = (stored: Stored): ToothNumberingSystem =>
  SYSTEMS.find((system) => system === stored?.tooth_numbering_system) ?? 'iso_3950';

/** How the clinic numbers teeth. */
export const useToothNumberingSystem = (): ToothNumberingSystem => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildToothNumberingSystemQuery(organizationId), [organizationId]);
  const [stored] = useLiveSuspenseQuery(build, 'organization:toothNumbering').data;
  return toothNumberingSystemOf(stored);
};

/** The clinic's way of numbering, unless a caller imposes another. */
export const useResolvedToothNumberingSystem = (imposed?: ToothNumberingSystem) => {
  const chosen = useToothNumberingSystem();
  return imposed ?? chosen;
};

/** Has the whole clinic number teeth in another way. */
export const useUpdateToothNumberingSystem = () => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  return useMutation({
    mutationFn: (system: ToothNumberingSystem) =>
      saveOrganizationPreferences(db, organizationId, { tooth_numbering_system: system }),
    // It is written to this device: that needs no network.
    networkMode: 'always',
  });
};
