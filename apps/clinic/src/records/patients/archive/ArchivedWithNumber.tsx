import { type Ref, useMemo } from 'react';
import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { getFullName } from '#/utils/getFullName';
import { patientFromSearch } from '../form/patientFromSearch';
import { createBuildArchivedWithNumberQuery } from './createBuildArchivedWithNumberQuery';

type Props = {
  /** Set while somebody is named. */
  ref?: Ref<View>;
  typed: string;
};

/**
 * Names the archived patients whose whole file number was typed, unless somebody else has it, too. Without this line,
 * lists would only show those whose longer numbers contain it.
 */
export default function ArchivedWithNumber({ ref, typed }: Props) {
  const { organizationId } = useOrganization();
  const number = patientFromSearch(typed).org_local_id;
  const build = useMemo(
    () => (number ? createBuildArchivedWithNumberQuery({ organizationId, number }) : skipToken),
    [organizationId, number],
  );
  const { data } = useLiveQuery(build, 'patients:archived-with-number');
  if (!data?.length) return null;
  return (
    <View ref={ref} role="status" testID="archived-with-number" className="px-4 py-2">
      <Text className="text-sm text-typography-700">
        {'في الأرشيف بهذا الرقم: '}
        <SensitiveText className="font-medium text-sm">{data.map(getFullName).join('، ')}</SensitiveText>
      </Text>
    </View>
  );
}
