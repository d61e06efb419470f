import { useMutation } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useLiveSuspenseQuery, useSystem } from '../../library/data/liveQueries';
import { useOrganization } from '../../library/user/organizationContext';
import { saveOrganizationPreferences } from '../../library/user/saveOrganizationPreferences';
import type { ToothNumberingSystem } from './toothIds';
import { createBuildToothNumberingSystemQuery, toothNumberingSystemOf } from './toothNumberingSystem';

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
