import type { ReactNode } from 'react';
import { View } from 'react-native';

/** The whole of a phone, and a card in the middle of wider screens. */
export const OnboardingCard = ({ testID, children }: { testID: string; children: ReactNode }) => (
  <View className="flex-1 md:items-center md:justify-center md:bg-background-100 md:p-5">
    <View
      role="main"
      testID={testID}
      className="w-full flex-1 bg-background-0 md:max-h-[860px] md:max-w-[560px] md:overflow-hidden md:rounded-xl md:border md:border-outline-200"
    >
      {children}
    </View>
  </View>
);
