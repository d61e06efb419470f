import { useMemo } from 'react';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { getFullName } from '#/utils/getFullName';
import { patientFromSearch } from '../form/patientFromSearch';
import { createBuildArchivedWithNumberQuery } from './createBuildArchivedWithNumberQuery';

/**
 * Names the archived patients whose whole file number was typed, unless somebody else has it, too. Without this line,
 * lists would only show those whose longer numbers contain it.
 */
export default function ArchivedWithNumber({ typed }: { typed: string }) {
  const { organizationId } = useOrganization();
  const number = patientFromSearch(typed).org_local_id;
  const build = useMemo(
    () => (number ? createBuildArchivedWithNumberQuery({ organizationId, number }) : skipToken),
    [organizationId, number],
  );
  const { data } = useLiveQuery(build, 'patients:archived-with-number');
  if (!data?.length) return null;
  return (
    <Text role="status" testID="archived-with-number" className="px-4 py-2 text-sm text-typography-700">
      {'في الأرشيف بهذا الرقم: '}
      <SensitiveText className="font-medium text-sm">{data.map(getFullName).join('، ')}</SensitiveText>
    </Text>
  );
}
