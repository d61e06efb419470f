import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { useUpdatePreferences } from '#/library/user/useUpdatePreferences';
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
export const useUpdateToothNumberingSystem = () =>
  useUpdatePreferences((tooth_numbering_system: ToothNumberingSystem) => ({ tooth_numbering_system }));
