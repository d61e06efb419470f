import {
  type Ability,
  type AbilityChecker,
  type AbilityCheckResult,
  areResultsEqual,
  lookupSpec,
  permissionKey,
} from '@quorvelane/domain/permissions';
import { useMemo, useRef, useSyncExternalStore } from 'react';
import { useAbilityChecker } from './abilityChecker';
import { subscribeToAll } from './connectivityChecker';
import { useStableValue } from './useStableValue';

const REFUSED: AbilityCheckResult = { ok: false, reasons: [] };

const sourcesOf = (checker: AbilityChecker | null, abilities: readonly Ability[]) =>
  abilities.flatMap(({ on, action }) => {
    const inputs = lookupSpec(on, action)?.connectivity ?? [];
    return checker?.inputs.connectivity?.collectSubscribables({ kind: 'connectivity_all_of', inputs }) ?? [];
  });

type Choose = (results: readonly AbilityCheckResult[]) => AbilityCheckResult | undefined;
const firstAllowed: Choose = (results) => results.find(({ ok }) => ok) ?? results[0];
const firstRefused: Choose = (results) => results.find(({ ok }) => !ok) ?? results.at(-1);

const useAbilityResult = (latest: readonly Ability[], choose: Choose): AbilityCheckResult => {
  const checker = useAbilityChecker();
  const abilities = useStableValue(latest.map(permissionKey).join('|'), latest);
  const subscribe = useMemo(() => subscribeToAll(sourcesOf(checker, abilities)), [checker, abilities]);
  const last = useRef(REFUSED);
  const read = () => {
    const result = (checker && choose(abilities.map((ability) => checker.check(ability)))) ?? REFUSED;
    // Returns the same object for the same answer, so that nothing renders again.
    if (!areResultsEqual(last.current, result)) last.current = result;
    return last.current;
  };
  return useSyncExternalStore(subscribe, read, read);
};

/**
 * Whether something can be done now, and if not, why. Follows rights, the clinic's state and the network.
 *
 *     const { ok, reasons } = useCan({ on: 'patients', action: 'add' });
 */
export const useCan = (ability: Ability) => useAbilityResult([ability], firstAllowed);

/** The first that can be done, or the reasons against the first. */
export const useCanAny = (abilities: readonly Ability[]) => useAbilityResult(abilities, firstAllowed);

/** The first that can't be done, if there is one. */
export const useCanAll = (abilities: readonly Ability[]) => useAbilityResult(abilities, firstRefused);
