/*
 * Derives a colour from the service's id and the result of useGetAccessibleColors, and paints fill
 * and border alike, so that the dot looks solid.
 */
import { View } from 'react-native';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { getTreatmentTypeAccentColor } from '../treatmentTypeHexColor';

/** A dot in the service's colour. */
export function TreatmentTypeDot({ treatmentTypeId }: { treatmentTypeId: string | null }) {
  const color = getTreatmentTypeAccentColor(treatmentTypeId, useGetAccessibleColors());
  return <View className="size-2.5 rounded-full border" style={{ backgroundColor: color, borderColor: color }} />;
}
