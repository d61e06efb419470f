import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { NamesakeNumbers } from './NamesakeNumbers';
import { useNamesakes } from './useNamesakes';

type Props = { patientId: string | null | undefined; text: string | undefined };

/** The selected patient in a picker's field, or a record whose text names the patient. */
export function ChosenOfPatient({ patientId, text }: Props) {
  const namesake = useNamesakes([patientId])(patientId);
  return (
    <View className="min-w-0 flex-1">
      <SensitiveText numberOfLines={1} className={namesake && 'text-sm'}>
        {text || '...'}
      </SensitiveText>
      {namesake && <NamesakeNumbers {...namesake} />}
    </View>
  );
}
