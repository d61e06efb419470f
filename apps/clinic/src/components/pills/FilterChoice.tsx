import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Checkbox } from '../Checkbox';

type Props = {
  /** Spoken for what is drawn. */
  label: string;
  isChecked: boolean;
  onToggle: () => void;
  children: ReactNode;
  testID?: string;
};

/** One of the things that a list can be filtered by. */
export const FilterChoice = ({ onToggle, ...props }: Props) => (
  <View className="px-4">
    <Checkbox {...props} onChange={onToggle} />
  </View>
);
