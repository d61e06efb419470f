import { foldText } from '@quorvelane/domain/arabic';
import { getFullName } from '#/utils/getFullName';

type Patient = { id: string; first_name: string | null; last_name: string | null; org_local_id: string | null };

/** The patients of a list whose rows would look the same: they share a name, and have no file number. */
export const findAlike = (patients: readonly Patient[]): ReadonlySet<string> => {
  const byName = new Map<string, string[]>();
  for (const patient of patients) {
    if (patient.org_local_id) continue;
    const name = foldText(getFullName(patient));
    byName.set(name, [...(byName.get(name) ?? []), patient.id]);
  }
  return new Set([...byName.values()].flatMap((ids) => (ids.length > 1 ? ids : [])));
};
