import type { Enum } from '@quorvelane/domain/enums';
import { userMemory } from '#/library/storage/userMemory';
import type { AmountValue } from '#/utils/evaluateExpression';

/** A service in the onboarding step that chooses a new clinic's services. */
export type OnboardingServiceRow = {
  /** The key in the catalogue, or a random id for a service that the user added. */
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
  /** The services that this step has created. It may archive only these. */
  ownedTreatmentTypeIds: string[];
};

const isEntry = (value: unknown): value is OnboardingServicesMemoryEntry => {
  const { rows, ownedTreatmentTypeIds } = (value ?? {}) as Partial<OnboardingServicesMemoryEntry>;
  return Array.isArray(rows) && Array.isArray(ownedTreatmentTypeIds);
};

/** Remembers the choices of that step, for users who return to it. */
export const onboardingServicesMemory = userMemory('onboardingServicesStep', isEntry);

/** Identifies the services that were chosen during onboarding. */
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
