import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { useUpdatePreferences } from '#/library/user/useUpdatePreferences';
import type { ToothNumberingSystem } from './toothIds';
import { createBuildToothNumberingSystemQuery, toothNumberingSystemOf } from './toothNumberingSystem';

/** The clinic's tooth numbering system. */
export const useToothNumberingSystem = (): ToothNumberingSystem => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildToothNumberingSystemQuery(organizationId), [organizationId]);
  const [stored] = useLiveSuspenseQuery(build, 'organization:toothNumbering').data;
  return toothNumberingSystemOf(stored);
};

/** The clinic's tooth numbering system, unless another is given. */
export const useResolvedToothNumberingSystem = (imposed?: ToothNumberingSystem) => {
  const chosen = useToothNumberingSystem();
  return imposed ?? chosen;
};

/** Changes the tooth numbering system for the whole clinic. */
export const useUpdateToothNumberingSystem = () =>
  useUpdatePreferences((tooth_numbering_system: ToothNumberingSystem) => ({ tooth_numbering_system }));
