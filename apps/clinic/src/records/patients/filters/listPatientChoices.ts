import { getFullName } from '../../../utils/getFullName';

type Patient = { id: string; first_name: string | null; last_name: string | null };

export type PatientChoice =
  /** Chosen when the list opened, and so at its top. */
  | { kind: 'pinned'; key: string; id: string; name: string }
  | { kind: 'divider'; key: string }
  | { kind: 'result'; key: string; id: string; name: string };

/** What a choice of patients lists, each at most twice. */
export const listPatientChoices = (pinned: readonly Patient[], found: readonly Patient[]): PatientChoice[] => [
  ...pinned.map((patient) => ({
    kind: 'pinned' as const,
    key: `pinned:${patient.id}`,
    id: patient.id,
    name: getFullName(patient),
  })),
  ...(pinned.length > 0 && found.length > 0 ? [{ kind: 'divider' as const, key: 'divider' }] : []),
  ...found.map((patient) => ({ kind: 'result' as const, key: patient.id, id: patient.id, name: getFullName(patient) })),
];
