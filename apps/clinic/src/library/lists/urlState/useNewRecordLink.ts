import type { Ability } from '@quorvelane/domain/permissions';
import { useGlobalSearchParams, useIsFocused, useRouter } from 'expo-router';
import { useLinkedAction } from './useLinkedAction';

/** Opens a list's form for a new record when a link asks for it, as "/patients?new=patient" does. */
export const useNewRecordLink = (name: string, ability: Ability, open: () => void) => {
  // A layout draws the list, and the router gives the parameters of an address only to the innermost route.
  const address = { params: useGlobalSearchParams(), setParams: useRouter().setParams, isFocused: useIsFocused() };
  useLinkedAction(address, { param: 'new', value: name, abilities: [ability], run: open });
};
