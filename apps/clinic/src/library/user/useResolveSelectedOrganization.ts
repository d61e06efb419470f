import { useValue } from '@legendapp/state/react';
import { useCallback, useEffect, useRef } from 'react';
import { openTabStore } from '#/device/keyValue';
import { deviceStorage } from '../storage/persisted';
import { userSetting$ } from '../storage/userSetting';
import type { OrganizationSummary } from './organizationContext';
import { SELECTED_ORGANIZATION_KEY, selectOrganization } from './selectOrganization';

// Browser tabs share the device's choice, and a choice made in one of them must not move the others to that
// clinic: neither in the middle of a form, nor when a browser loads a tab again that has slept.
const clinicOfTab$ = userSetting$<string | null>(SELECTED_ORGANIZATION_KEY, null, openTabStore);

const remember = (id: string | null | undefined) => {
  if (id) deviceStorage.set(SELECTED_ORGANIZATION_KEY, id);
  else deviceStorage.remove(SELECTED_ORGANIZATION_KEY);
  clinicOfTab$.set(id ?? null);
};

/** The clinic in use, and the way to choose another. A tab keeps its clinic; a new one begins with the last choice. */
export const useResolveSelectedOrganization = (organizations: readonly OrganizationSummary[] | undefined) => {
  const clinicOfTab = useValue(clinicOfTab$);
  // The user may have left it since.
  const keptId = organizations?.find(({ id }) => id && id === clinicOfTab)?.id;
  const rememberedId = keptId ?? deviceStorage.getString(SELECTED_ORGANIZATION_KEY);
  const previous = useRef<OrganizationSummary>(undefined);
  const { resolved, repairedId } = selectOrganization({ organizations, rememberedId, previous: previous.current });

  useEffect(() => {
    previous.current = resolved;
  }, [resolved]);
  useEffect(() => {
    if (!keptId && resolved) clinicOfTab$.set(resolved.id);
  }, [keptId, resolved]);
  useEffect(() => {
    if (repairedId !== undefined) remember(repairedId);
  }, [repairedId]);

  return { resolvedOrganization: resolved, setSelectedOrganizationId: useCallback(remember, []) };
};
