import { useValue } from '@legendapp/state/react';
import { useCallback } from 'react';
import { userSetting$ } from '#/library/storage/userSetting';
import {
  DEFAULT_MAX_REMEMBERED_SCOPES,
  rememberSortSelection,
  resolveSort,
  resolveSortSelection,
  type SortSelections,
} from './sortSelections';

/**
 * Remembers in which order a user wants to see a list, for each combination of its filters.
 *
 *     const store = createPersistedSortStore('patients.listSortOrders.v1');
 *     const { sort, ...menu } = store.useSort(getSortScopeKey(filters), SORT_KEYS);
 */
export const createPersistedSortStore = (name: string, { maxScopes = DEFAULT_MAX_REMEMBERED_SCOPES } = {}) => {
  const selections$ = userSetting$<SortSelections>(name, {});

  const getSelection = <Key extends string>(scopeKey: string, options: readonly Key[]) =>
    resolveSortSelection(selections$.peek()[scopeKey], options);

  const setSelection = (scopeKey: string, key: string) =>
    selections$.set(rememberSortSelection(selections$.peek(), scopeKey, key, maxScopes));

  // biome-ignore lint/correctness/noComponentHookFactories: a store is made once, when its module is loaded
  const useSort = <Key extends string>(scopeKey: string, options: readonly Key[]) => {
    const selections: SortSelections = useValue(selections$);
    const selection = resolveSortSelection(selections[scopeKey], options);
    return {
      options,
      autoSort: resolveSort(options, null),
      selection,
      sort: resolveSort(options, selection),
      setSelection: useCallback((key: string) => setSelection(scopeKey, key), [scopeKey]),
    };
  };

  return { selections$, getSelection, setSelection, useSort };
};
