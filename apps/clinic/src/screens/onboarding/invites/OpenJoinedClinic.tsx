import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { forReader, gendered, type ReaderGender } from '#/library/user/gendered';
import { useNullableOrganization } from '#/library/user/organizationContext';
import type { JoinedClinic } from './inviteRows';

const PICK_CLINIC = gendered('اختر العيادة التي تريد فتحها الآن.', 'اختاري العيادة التي تريدين فتحها الآن.');

type Props = { clinics: readonly JoinedClinic[]; gender: ReaderGender; onOpened: () => void };

/** Opens the clinic that was joined, or the chosen one of several, as soon as it is on this device. */
export function OpenJoinedClinic({ clinics, gender, onOpened }: Props) {
  const [chosenId, setChosenId] = useState<string | null>(null);
  const awaitedId = clinics.length === 1 ? (clinics[0]?.id ?? null) : chosenId;
  useOpenWhenArrived(awaitedId, onOpened);
  return awaitedId ? (
    <View role="status" testID="invite-clinic-on-its-way" className="flex-row items-center gap-2">
      <Spinner />
      <Text className="shrink text-sm text-typography-600">بيانات العيادة في طريقها إلى هذا الجهاز.</Text>
    </View>
  ) : (
    <View className="gap-2">
      <Text className="text-sm">{forReader(PICK_CLINIC, gender)}</Text>
      {clinics.map(({ id, name }) => (
        <Button key={id} variant="outline" onPress={() => setChosenId(id)}>
          <ButtonText>{name}</ButtonText>
        </Button>
      ))}
    </View>
  );
}

/** A clinic can be opened only once its rows are on the device: until then the old one would stay open. */
const useOpenWhenArrived = (awaitedId: string | null, onOpened: () => void) => {
  const { allOrganizations, setSelectedOrganizationId } = useNullableOrganization();
  const hasArrived = allOrganizations.some(({ id }) => id === awaitedId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is opened once, whoever asks by then
  useEffect(() => {
    if (!awaitedId || !hasArrived) return;
    setSelectedOrganizationId(awaitedId);
    onOpened();
  }, [awaitedId, hasArrived]);
};
