import type { ReactNode } from 'react';
import { View } from 'react-native';

/** A field under the checkbox that it belongs to. */
export const GatedField = ({ isDisabled, children }: { isDisabled: boolean; children: ReactNode }) => (
  <View className={isDisabled ? 'ms-7 opacity-50' : 'ms-7'}>{children}</View>
);
