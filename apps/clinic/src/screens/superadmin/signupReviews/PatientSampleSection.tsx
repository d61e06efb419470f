/*
 * Shows a button first, and in its place the patients' names once the server has returned them.
 * The request is a mutation, so rendering the section fetches nothing and only a press sends it.
 * The answer lives in the mutation's state in this component, not in a query shared with other
 * cards.
 */
import { arabicLine, isolate } from '@quorvelane/domain/arabic';
import Eye from 'lucide-react-native/icons/eye';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { errorMessage } from '#/components/forms/errorMessage';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useRevealPatientSample } from './reviewData';

/** Names of patients, which show only on request: the server logs who has seen them. */
export function PatientSampleSection({ userId }: { userId: string }) {
  const { mutate, data, error, isPending } = useRevealPatientSample();
  // Once names are there, the button is gone, so the same mounted section can't ask again. After a
  // failure `data` is still empty, so the button stays beneath which the error shows, and a second
  // press retries.
  if (data) {
    return (
      <View className="gap-1 pt-1">
        {data.sample.map((name, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: made-up patients may share a name, and the list never changes
          <SensitiveText key={index} className="text-sm">
            {arabicLine(`• ${isolate(name)}`)}
          </SensitiveText>
        ))}
        <Text className="text-2xs text-typography-500">سُجِّل اطّلاعك على هذه الأسماء في سجلّ المنصّة.</Text>
      </View>
    );
  }
  return (
    <View className="items-start gap-1 pt-1">
      <Button
        variant="outline"
        action="secondary"
        size="sm"
        isDisabled={isPending}
        isLoading={isPending}
        onPress={() => mutate(userId)}
        testID="reveal-patient-sample"
      >
        <ButtonIcon as={Eye} />
        <ButtonText>عرض عيّنة من أسماء المرضى</ButtonText>
      </Button>
      {error && (
        <Text role="alert" className="text-error-600 text-sm">
          {errorMessage(error, 'تعذّر عرض الأسماء')}
        </Text>
      )}
    </View>
  );
}
