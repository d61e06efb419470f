import { View } from 'react-native';
import { Text } from '#/components/Text';

export type SummaryRow = {
  key: string;
  label: string;
  value: string;
  /** Whether `value` stands for a missing one. */
  isEmpty: boolean;
};

/** Sums up a form's values before they are sent. */
export const SummaryRows = ({ rows, name }: { rows: readonly SummaryRow[]; name: string }) =>
  rows.map(({ key, label, value, isEmpty }, index) => (
    <View
      key={key}
      testID={`${name}-review-${key}`}
      className={index > 0 ? 'flex-row gap-4 border-outline-100 border-t py-3' : 'flex-row gap-4 pb-3'}
    >
      <Text className="w-28 text-sm text-typography-500">{label}</Text>
      <Text className={isEmpty ? 'flex-1 text-typography-500' : 'flex-1 font-semibold'}>{value}</Text>
    </View>
  ));
