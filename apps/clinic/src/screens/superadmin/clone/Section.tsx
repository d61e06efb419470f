import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { Text } from '#/components/Text';

type Props = { step: string; heading: string; helper?: string; children: ReactNode };

/** One step of a form that shows all its steps at once. */
export const Section = ({ step, heading, helper, children }: Props) => (
  <View className="gap-3">
    <View className="gap-1">
      <View className="flex-row items-center gap-2">
        <Badge tone="neutral">{step}</Badge>
        <Text role="heading" className="shrink font-semibold">
          {heading}
        </Text>
      </View>
      {helper && <Text className="text-sm text-typography-500">{helper}</Text>}
    </View>
    {children}
  </View>
);

/** A label, and its value at the other end of the line. */
export const SummaryRow = ({ label, value }: { label: string; value: ReactNode }) => (
  <View className="min-h-9 flex-row items-center justify-between gap-4">
    <Text className="text-sm text-typography-500">{label}</Text>
    <Text className="font-medium text-sm">{value}</Text>
  </View>
);
