import type { PermissionKey } from '@quorvelane/domain/permissions';
import { permissionOf } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { hasOwnMoney } from '#/records/team/hasOwnMoney';

type Needed = { right: PermissionKey; name: string };

const OF_COUNTS: readonly Needed[] = [
  { right: 'patients.view', name: 'المرضى' },
  { right: 'own_treatments.read', name: 'معالجاتك' },
  { right: 'non_own_treatments.read_basic', name: 'معالجات الزملاء' },
];
const OF_SUMS: readonly Needed[] = [
  ...OF_COUNTS,
  { right: 'own_transactions.read', name: 'معاملاتك المالية' },
  { right: 'non_own_transactions.read', name: 'معاملات الزملاء المالية' },
  { right: 'own_org_expenses.read', name: 'نفقاتك العامة' },
  { right: 'non_own_org_expenses.read', name: 'النفقات العامة للزملاء' },
];
/** Needed only by members whose roles can have treatments and payments of their own. */
const OWN_WORK: readonly PermissionKey[] = ['own_treatments.read', 'own_transactions.read'];

/**
 * The rights that this member lacks for the clinic's sums of money, and for its numbers of treatments. What somebody
 * may not read is not on the device: without one of these rights, a figure would cover only a part of the clinic.
 */
export const useInsightsRights = () => {
  const checker = usePermissionChecker();
  return useMemo(() => {
    const hasOwn = hasOwnMoney(checker?.roles ?? []);
    const missing = (needed: readonly Needed[]) =>
      needed.filter(
        ({ right }) => (hasOwn || !OWN_WORK.includes(right)) && !(checker?.can(permissionOf(right)) ?? false),
      );
    return { missingForSums: missing(OF_SUMS), missingForCounts: missing(OF_COUNTS) };
  }, [checker]);
};

export type MissingRight = Needed;
