import type { Enum } from '@quorvelane/domain/enums';
import { userMemory } from '#/library/storage/userMemory';
import type { AmountValue } from '#/utils/evaluateExpression';

/** A service that is offered for choice while a clinic is set up. */
export type OnboardingServiceRow = {
  /** The catalogue's key, or a random id for one that was added. */
  id: string;
  category: string;
  preset: boolean;
  name: string;
  selected: boolean;
  /** As it was typed. */
  amount: AmountValue;
  currency: Enum<'Currency'>;
  unit: 'tooth' | null;
};

export type OnboardingServicesMemoryEntry = {
  rows: OnboardingServiceRow[];
  /** The clinic's services that the step has made: only these may it archive. */
  ownedTreatmentTypeIds: string[];
};

const isEntry = (value: unknown): value is OnboardingServicesMemoryEntry => {
  const { rows, ownedTreatmentTypeIds } = (value ?? {}) as Partial<OnboardingServicesMemoryEntry>;
  return Array.isArray(rows) && Array.isArray(ownedTreatmentTypeIds);
};

/** What was chosen among the services of a new clinic, for whoever returns to that step. */
export const onboardingServicesMemory = userMemory('onboardingServicesStep', isEntry);

/** By what the services of the first steps are found again later. */
export type OnboardingServicesSnapshot = { treatmentTypeIds: string[]; names: string[] };

export const onboardingServicesSnapshot = (
  userId: string,
  clinicId: string,
): OnboardingServicesSnapshot | undefined => {
  const entry = onboardingServicesMemory.get(userId, clinicId);
  if (!entry) return undefined;
  return {
    treatmentTypeIds: [...entry.ownedTreatmentTypeIds],
    names: entry.rows.flatMap(({ selected, name }) => (selected && name.trim() ? [name.trim()] : [])),
  };
};
