import { View } from 'react-native';
import { useGetAccessibleColors } from '../../../components/useGetAccessibleColors';
import { generateStableHexColor } from '../../../utils/labelColorUtils';

/** A service's colour. */
export function TreatmentTypeDot({ treatmentTypeId }: { treatmentTypeId: string | null }) {
  const { border } = useGetAccessibleColors()(treatmentTypeId && generateStableHexColor(treatmentTypeId));
  return <View className="size-2.5 rounded-full border" style={{ backgroundColor: border, borderColor: border }} />;
}
