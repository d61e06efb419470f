import type { ReactNode } from 'react';
import { View } from 'react-native';

const BOX = 'absolute inset-0 opacity-0 motion-reduce:animate-none';

/** Fades its content in and out: once when it is first shown, and for as long as something is loading. */
export const Glow = ({ isLoading, children }: { isLoading: boolean; children: ReactNode }) => (
  <>
    <View className={`${BOX} animate-glow-once`}>{children}</View>
    {isLoading && <View className={`${BOX} animate-glow`}>{children}</View>}
  </>
);
