/*
 * Shows the entry page with its logo, the ways to sign in or sign up, and the provider buttons.
 * Once mounted, it sets entryShown$ to true for code elsewhere that observes it.
 */
import { useRouter } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Logo } from '#/components/icons/Logo';
import { Text } from '#/components/Text';
import { entryShown$ } from '#/library/startup/whenLineIsFree';
import { ProviderButtons } from './ProviderButtons';

/** The first page for everybody who isn't signed in. */
export function WelcomeScreen() {
  const router = useRouter();
  // Runs in an effect, so the flag is set after the first render and not during it.
  useEffect(() => entryShown$.set(true), []);
  return (
    <View className="w-full max-w-[440px] gap-3">
      <Logo />
      <Text role="heading" aria-level={1} className="my-6 text-center font-semibold text-xl">
        إدارة سهلة للعيادة السنية
      </Text>
      <Button size="lg" testID="welcome-sign-in" onPress={() => router.push('/auth/sign-in')}>
        <ButtonText>تسجيل الدخول</ButtonText>
      </Button>
      <Button size="lg" variant="outline" testID="welcome-sign-up" onPress={() => router.push('/auth/sign-up')}>
        <ButtonText>إنشاء حساب</ButtonText>
      </Button>
      <ProviderButtons />
    </View>
  );
}
