/*
 * Filters the settings pages twice, first by their own observable condition and then by the
 * member's rights.
 */
import { useValue } from '@legendapp/state/react';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { usePlatformPermissionChecker } from '#/library/permissions/platformPermissionChecker';
import { settingsPages } from './settingsPages';

/** The pages that the member may see, in the menu's order. */
export const useSettingsPages = () => {
  const checker = useAbilityChecker();
  const isOperator = usePlatformPermissionChecker() !== null;
  const offered = useValue(() => settingsPages.filter(({ isOffered$ }) => isOffered$?.get() ?? true));
  // Without a checker, pages that name an ability are left out and the others are unaffected.
  return offered.filter(
    ({ ability, isForOperators }) => (!ability || checker?.check(ability).ok) && (!isForOperators || isOperator),
  );
};
