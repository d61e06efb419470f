import type { Ability } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCanAll } from '#/library/permissions/useCan';
import { hasOwnMoney } from './hasOwnMoney';

const OWN_TREATMENTS: Ability = { on: 'own_treatments', action: 'read' };
const OTHERS_TREATMENTS: Ability = { on: 'non_own_treatments', action: 'read_basic' };
const OTHERS_PRICES: Ability = { on: 'non_own_treatments', action: 'read_extra' };
const OWN_TRANSACTIONS: Ability = { on: 'own_transactions', action: 'read' };
const OTHERS_TRANSACTIONS: Ability = { on: 'non_own_transactions', action: 'read' };
/** The abilities needed to read all payments for treatments. */
export const ALL_PAYMENTS: readonly Ability[] = [OWN_TRANSACTIONS, OTHERS_TRANSACTIONS];
/** Needed only by members whose roles can have treatments and payments of their own. */
const OWN_WORK: readonly Ability[] = [OWN_TREATMENTS, OWN_TRANSACTIONS];

/** What files call the records of a list, and the abilities needed to read all of them. */
const LISTS = {
  debts: {
    name: 'الذمم والأرصدة',
    needed: [OWN_TREATMENTS, OTHERS_TREATMENTS, ...ALL_PAYMENTS],
  },
  treatments: {
    name: 'المعالجات والمبالغ',
    needed: [OWN_TREATMENTS, OTHERS_TREATMENTS, OTHERS_PRICES, ...ALL_PAYMENTS],
  },
  labWork: {
    name: 'الأعمال المخبرية',
    needed: [OWN_TREATMENTS, OTHERS_TREATMENTS, ...ALL_PAYMENTS],
  },
  appointments: {
    name: 'المواعيد',
    needed: [
      { on: 'own_appointments', action: 'read' },
      { on: 'non_own_appointments', action: 'read_basic' },
    ],
  },
  tasks: {
    name: 'المهام',
    needed: [
      { on: 'own_tasks', action: 'read' },
      { on: 'non_own_tasks', action: 'read' },
    ],
  },
} satisfies Record<string, { name: string; needed: readonly Ability[] }>;

/**
 * The remark for the head of a file whose writer lacks one of the abilities needed to read all of the records. Whoever
 * gets the file has other rights, and would take the part for everything.
 */
export const usePartRemarkFor = (name: string, needed: readonly Ability[]): readonly string[] => {
  const hasOwn = hasOwnMoney(usePermissionChecker()?.roles ?? []);
  const readsAll = useCanAll(needed.filter((ability) => hasOwn || !OWN_WORK.includes(ability))).ok;
  return readsAll ? [] : [`تظهر هنا ${name} التي تسمح بها صلاحيات مَن صدّرها، وقد لا تكون كلّها.`];
};

export const usePartRemark = (list: keyof typeof LISTS) => usePartRemarkFor(LISTS[list].name, LISTS[list].needed);
