/*
 * Renders a divider and two buttons that sign the user in through Google or Apple. Pressing one
 * runs the hook's start function, which hands the provider to startOAuth and then reads the
 * outcome to choose the tracking event. A failure is logged and shown in an alert, and the button
 * becomes usable again either way.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useAlert } from '#/components/alert/useConfirm';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import type { IconComponent } from '#/components/Icon';
import { AppleIcon } from '#/components/icons/AppleIcon';
import { GoogleIcon } from '#/components/icons/GoogleIcon';
import { Text } from '#/components/Text';
import { createLogger } from '#/library/logging/createLogger';
import { getAuthErrorMessage } from '#/library/session/getAuthErrorMessage';
import { type Provider, startOAuth } from '#/library/session/startOAuth';
import { useTracking } from '#/library/tracking/useTracking';

const logger = createLogger('ProviderSignIn');

/** Signs in with an account at Google or Apple, one attempt at a time. Users who cancel see no message. */
const useProviderSignIn = (provider: Provider) => {
  const alert = useAlert();
  const { trackEvent } = useTracking();
  const [isPending, setIsPending] = useState(false);
  const start = async () => {
    // The pending flag also disables the button through isDisabled; this check covers a press
    // handled while the flag is set.
    if (isPending) return;
    setIsPending(true);
    try {
      const outcome = await startOAuth({ provider, intent: 'sign_in', returnPath: '/auth' });
      // Signing in and being redirected are tracked as separate events, since a redirect is only a
      // start. Other outcomes pass without event or message.
      if (outcome === 'signed_in') trackEvent('auth:signed_in_provider', { provider });
      if (outcome === 'redirected') trackEvent('auth:provider_sign_in_started', { provider });
    } catch (error) {
      logger.error(`${provider} sign-in failed`, error);
      alert('تعذّر تسجيل الدخول', getAuthErrorMessage(error), [{ text: 'حسنًا' }]);
    }
    // Reached after a failure too, because the catch block doesn't rethrow. An early return added
    // above would leave the button disabled.
    setIsPending(false);
  };
  return { isDisabled: isPending, onPress: start };
};

/**
 * The hook is called once per button, so each has its own pending state.
 */
const ProviderButton = ({ provider, label, icon }: { provider: Provider; label: string; icon: IconComponent }) => (
  <Button size="lg" variant="outline" testID={`${provider}-sign-in`} {...useProviderSignIn(provider)}>
    <ButtonIcon as={icon} />
    <ButtonText>{label}</ButtonText>
  </Button>
);

/** Sign-in with an account at Google or Apple. */
export const ProviderButtons = () => (
  <>
    <View className="my-2 flex-row items-center gap-3">
      <View className="h-px flex-1 bg-outline-200" />
      <Text className="text-sm text-typography-500">أو</Text>
      <View className="h-px flex-1 bg-outline-200" />
    </View>
    <ProviderButton provider="google" label="المتابعة باستخدام حساب Google" icon={GoogleIcon} />
    <ProviderButton provider="apple" label="المتابعة باستخدام Apple" icon={AppleIcon} />
  </>
);
