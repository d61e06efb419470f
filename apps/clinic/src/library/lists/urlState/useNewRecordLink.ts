import type { Ability } from '@quorvelane/domain/permissions';
import { useGlobalSearchParams, useIsFocused, useRouter } from 'expo-router';
import { useLinkedAction } from './useLinkedAction';

/** Opens a list's form for a new record when a link asks for it, as "/patients?new=patient" does. */
export const useNewRecordLink = (name: string, ability: Ability, open: () => void) => {
  // Its layout draws the list: the router tells the parameters of an address to its innermost route alone.
  const address = { params: useGlobalSearchParams(), setParams: useRouter().setParams, isFocused: useIsFocused() };
  useLinkedAction(address, { param: 'new', value: name, abilities: [ability], run: open });
};
