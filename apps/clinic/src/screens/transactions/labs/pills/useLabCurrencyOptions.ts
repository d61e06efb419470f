/*
 * Adds the currencies used in a tab of the lab to the pill's options, with a stable builder and a
 * key of its own for each tab.
 */
import { useMemo } from 'react';
import { useCurrenciesWith } from '#/screens/transactions/accounts/pills/useCurrenciesWith';
import type { LabTab } from '../labPage';
import { createBuildLabUsedCurrenciesQuery } from './labPillQueries';

export const useLabCurrencyOptions = (labId: string, tab: LabTab) =>
  useCurrenciesWith(
    useMemo(() => createBuildLabUsedCurrenciesQuery(labId, tab), [labId, tab]),
    `lab:${tab}:currencies`,
  );
