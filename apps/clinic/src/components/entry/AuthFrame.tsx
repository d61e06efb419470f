import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useIsAtLeast } from '../viewport';
import { AuthPicture } from './AuthPicture';

type Props = { children: ReactNode };

/** The frame of the screens before a clinic is open, with a picture beside them where there is room. */
export const AuthFrame = ({ children }: Props) => (
  <View className="flex-1 flex-row">
    {useIsAtLeast('md') && <AuthPicture />}
    <View className="flex-1">{children}</View>
  </View>
);

/** The scroller of one page in `AuthFrame`. */
export const AuthScrollView = ({ children }: Props) => (
  <ScrollView
    className="bg-background-0"
    contentContainerClassName="grow items-center justify-center px-4 py-8"
    contentContainerStyle={{ paddingBottom: useSafeAreaInsets().bottom + 32 }}
    keyboardShouldPersistTaps="handled"
  >
    {children}
  </ScrollView>
);
