import { AbilityChecker, type ReadOnlyScope } from '@quorvelane/domain/permissions';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { useConnectivityChecker } from './connectivityChecker';
import { usePermissionChecker } from './permissionChecker';

export const AbilityCheckerContext = createContext<AbilityChecker | null>(null);

/** Judges by permissions and connectivity, or as the given checker does. */
export function AbilityCheckerProvider({ value, children }: { value?: AbilityChecker; children: ReactNode }) {
  const permission = usePermissionChecker();
  const connectivity = useConnectivityChecker();
  const checker = useMemo(
    () => value ?? new AbilityChecker({ permission, connectivity }),
    [value, permission, connectivity],
  );
  return <AbilityCheckerContext.Provider value={checker}>{children}</AbilityCheckerContext.Provider>;
}

export const useAbilityChecker = () => useContext(AbilityCheckerContext);

/**
 * Makes everything in it read-only except what the scope exempts, in menus and layers as well. Keep the scope the same
 * object: each new one draws everything again.
 */
export function AbilityReadOnlyScope({ scope, children }: { scope?: ReadOnlyScope | null; children: ReactNode }) {
  const checker = useAbilityChecker();
  const scoped = useMemo(() => (scope && checker ? checker.withReadOnlyScope(scope) : checker), [scope, checker]);
  return <AbilityCheckerContext.Provider value={scoped}>{children}</AbilityCheckerContext.Provider>;
}
