import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { getFullName } from '#/utils/getFullName';
import { useArchivedWithNumber } from './useArchivedWithNumber';

/** Names whom `useArchivedWithNumber` finds: without this line, lists would only show whose longer numbers contain it. */
export default function ArchivedWithNumber({ typed }: { typed: string }) {
  const patients = useArchivedWithNumber(typed);
  if (patients.length === 0) return null;
  return (
    <View role="status" testID="archived-with-number" className="px-4 py-2">
      <Text className="text-sm text-typography-700">
        {'في الأرشيف بهذا الرقم: '}
        <SensitiveText className="font-medium text-sm">{patients.map(getFullName).join('، ')}</SensitiveText>
      </Text>
    </View>
  );
}
