/*
 * Ties the shared choice of a paid basis to labs, with a stored preference and a flag of their
 * own; while the choice is off, payments count by their own dates.
 */
import { useValue } from '@legendapp/state/react';
import { isLabMonthPaidBasisChoiceEnabled$, resolveLabMonthPaidBasisChoiceEnabled } from '#/library/flags/featureFlags';
import { userSetting$ } from '#/library/storage/userSetting';
import { type PaidBasisPreference, usePaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';

export const labPaidBasisPreference$ = userSetting$<PaidBasisPreference>('labPage.monthPaidBasis.v1', {});

/**
 * `useValue` subscribes to the flag, so screens that are already open follow when it changes.
 */
export const useLabPaidBasis = () =>
  usePaidBasis(labPaidBasisPreference$, {
    isChoiceEnabled: resolveLabMonthPaidBasisChoiceEnabled(useValue(isLabMonthPaidBasisChoiceEnabled$)),
    fixedBasis: 'paidAt',
    event: 'transaction:lab_paid_basis_changed',
  });
