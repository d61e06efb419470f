/*
 * Reads the numbers out of one field of the patient form, asks the database live who else in the
 * clinic has one of them, and shows the names found below the field. The same names go to the form
 * as a warning. A value without any readable number asks nothing and shows nothing.
 */
import { readPhoneNumbers } from '@quorvelane/phone/phoneNumbers';
import { useMemo } from 'react';
import { useFormWarning } from '#/components/forms/fieldKit/formWarnings';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { useOrganization } from '#/library/user/organizationContext';
import { getFullName } from '#/utils/getFullName';
import { createBuildNumberOwnersQuery } from './createBuildNumberOwnersQuery';
import { PATIENT_COLUMNS } from './submitPatient';

type Props = {
  /** The name of the number's field in the form. */
  name: string;
  kind: 'phone' | 'file';
};

/** Lists other patients with the typed number. Families may share a phone, but it may also be the same patient. */
export function OthersWithNumber({ name, kind }: Props) {
  const { organizationId } = useOrganization();
  const country = useOrganizationCountry();
  const patientId = useFormValue<string>('id');
  const typed = useFormValue<string>(name);
  // One phone field can hold two numbers, as "0944123456 / 0933765432", and an owner of either is
  // found; a file field gives one at most. The memo keeps the same query function until an input
  // changes.
  const build = useMemo(() => {
    const numbers = kind === 'phone' ? readPhoneNumbers(typed ?? '', country) : [PATIENT_COLUMNS.org_local_id(typed)];
    const known = numbers.filter((number) => number !== null);
    return known.length > 0
      ? createBuildNumberOwnersQuery({ organizationId, patientId, numbers: known, kind })
      : skipToken;
  }, [organizationId, country, patientId, typed, kind]);
  const { data } = useLiveQuery(build, 'patients:number-owners');
  const names = (data ?? []).map(getFullName).join('، ');
  // Pending only while a query runs without data yet; a skipped query leaves nothing to wait for.
  useFormWarning(names, build !== skipToken && !data);
  if (!names) return null;
  return (
    <Text className="text-typography-500 text-xs">
      {'مسجّل أيضًا لدى '}
      <SensitiveText className="text-typography-700 text-xs">{names}</SensitiveText>
    </Text>
  );
}
