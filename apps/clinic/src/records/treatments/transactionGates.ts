import type { Ability } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { useCan, useCanAll } from '#/library/permissions/useCan';
import { type Abilities, useIsOwnDoctor, useIsOwnTreatment } from './treatmentAbilities';

export const NON_OWN_TREATMENT_PAYMENT_DENIED = 'لا تملك صلاحية تسجيل دفعات على معالجات طبيب آخر';
export const NON_OWN_TREATMENT_EXPENSE_DENIED = 'لا تملك صلاحية تسجيل نفقات على معالجات طبيب آخر';

type TransactionAction = 'add' | 'write' | 'delete';

/** The ability needed for the payments and expenses of a treatment. */
export const treatmentTransactionAbility = (isOwn: boolean, action: TransactionAction): Ability => ({
  on: isOwn ? 'own_transactions' : 'non_own_transactions',
  action,
});

const useGate = (action: TransactionAction) => {
  const isOwn = useIsOwnDoctor();
  const own = useCan(treatmentTransactionAbility(true, action)).ok;
  const others = useCan(treatmentTransactionAbility(false, action)).ok;
  return useMemo(() => (doctorId: string | null | undefined) => (isOwn(doctorId) ? own : others), [isOwn, own, others]);
};

/** Functions that tell whether the user may add, edit and delete payments and expenses for a doctor's treatments. */
export const useTreatmentTransactionGates = () => {
  const [canAddFor, canEditFor, canDeleteFor] = [useGate('add'), useGate('write'), useGate('delete')];
  return useMemo(() => ({ canAddFor, canEditFor, canDeleteFor }), [canAddFor, canEditFor, canDeleteFor]);
};

/** The ability needed for the payments of a treatment, or of any treatment while none is chosen. */
export const useTreatmentTransactionAbility = (
  treatmentId: string | null | undefined,
  action: TransactionAction = 'add',
): Ability => {
  const isOwn = useIsOwnTreatment(treatmentId);
  return treatmentId ? treatmentTransactionAbility(isOwn, action) : { on: 'transactions', action: `${action}_any` };
};

/** Picks one of the abilities that a control needs: the first that the user lacks, so that its reasons are shown. */
export const useGateAbility = (abilities: Abilities): Ability => {
  const checker = useAbilityChecker();
  useCanAll(abilities);
  return abilities.find((ability) => checker && !checker.can(ability)) ?? abilities[0];
};
