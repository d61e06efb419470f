import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { NamesakeNumbers } from './NamesakeNumbers';
import { useNamesakes } from './useNamesakes';

type Props = { patientId: string | null | undefined; text: string | undefined };

/** In a picker's field: a patient, or something of theirs that names them. */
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
