import { useCallback, useEffect, useRef, useSyncExternalStore } from 'react';
import { deviceStorage } from '../storage/persisted';
import type { OrganizationSummary } from './organizationContext';
import { selectOrganization } from './selectOrganization';

const SELECTED_ORGANIZATION_KEY = 'selectedOrganizationId';

// Kept here: browser tabs share the store, and a choice made in one of them must not move the others to that
// clinic in the middle of a form.
let selectedId = deviceStorage.getString(SELECTED_ORGANIZATION_KEY);
deviceStorage.subscribe(SELECTED_ORGANIZATION_KEY, () => {
  selectedId = deviceStorage.getString(SELECTED_ORGANIZATION_KEY);
});

const subscribe = (changed: () => void) => deviceStorage.subscribe(SELECTED_ORGANIZATION_KEY, changed);
const read = () => selectedId;

const remember = (id: string | null | undefined) => {
  if (id) deviceStorage.set(SELECTED_ORGANIZATION_KEY, id);
  else deviceStorage.remove(SELECTED_ORGANIZATION_KEY);
};

/** The clinic in use, and the way to choose another; the choice is kept on the device. */
export const useResolveSelectedOrganization = (organizations: readonly OrganizationSummary[] | undefined) => {
  const rememberedId = useSyncExternalStore(subscribe, read, read);
  const previous = useRef<OrganizationSummary>(undefined);
  const { resolved, repairedId } = selectOrganization({ organizations, rememberedId, previous: previous.current });

  useEffect(() => {
    previous.current = resolved;
  }, [resolved]);
  useEffect(() => {
    if (repairedId !== undefined) remember(repairedId);
  }, [repairedId]);

  return { resolvedOrganization: resolved, setSelectedOrganizationId: useCallback(remember, []) };
};
