import { getFullName } from '#/utils/getFullName';

type Patient = { id: string; first_name: string | null; last_name: string | null };

export type PatientChoice =
  /** A patient at the top of the list, because they were selected before. */
  | { kind: 'pinned'; key: string; id: string; name: string }
  | { kind: 'divider'; key: string }
  | { kind: 'result'; key: string; id: string; name: string };

const choiceOf = (patient: Patient) => ({ id: patient.id, name: getFullName(patient) });

/**
 * The rows of the list. Pinned patients are not repeated below, except among search results, where they would seem to
 * be missing.
 */
export const listPatientChoices = (
  pinned: readonly Patient[],
  found: readonly Patient[],
  isSearching: boolean,
): PatientChoice[] => {
  const results = isSearching ? found : found.filter(({ id }) => pinned.every((patient) => patient.id !== id));
  return [
    ...pinned.map((patient) => ({ kind: 'pinned' as const, key: `pinned:${patient.id}`, ...choiceOf(patient) })),
    ...(pinned.length > 0 && (results.length > 0 || isSearching) ? [{ kind: 'divider' as const, key: 'divider' }] : []),
    ...results.map((patient) => ({ kind: 'result' as const, key: patient.id, ...choiceOf(patient) })),
  ];
};
