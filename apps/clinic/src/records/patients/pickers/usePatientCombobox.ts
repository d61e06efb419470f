import { type RawBuilder, sql } from 'kysely';
import { useSearchTableCombobox } from '../../../library/lists/paging/useSearchTableCombobox';
import { getFullName } from '../../../utils/getFullName';

type Options = {
  organizationId: string;
  /** Who is chosen already: still offered after being archived. */
  keepPatientId?: string | null;
};

export const createPatientComboboxWhere = ({ organizationId, keepPatientId }: Options): RawBuilder<boolean> => {
  const isOffered = sql`patient_profiles.archived_at is null`;
  return sql`patient_profiles.organization_id = ${organizationId}
    and ${keepPatientId ? sql`(${isOffered} or patient_profiles.id = ${keepPatientId})` : isOffered}`;
};

type Named = { first_name?: string | null; last_name?: string | null };
export const getPatientTextValue = (patient: Named) => ({ textValue: getFullName(patient) });

/** The clinic's patients to pick from. */
export const usePatientCombobox = (options: Options) =>
  useSearchTableCombobox({
    table: 'patient_profiles',
    getTextValueWithExtraPropsForItem: getPatientTextValue,
    where: createPatientComboboxWhere(options),
    keys: [options.organizationId, options.keepPatientId ?? ''],
    name: 'patients:combobox',
  });
