/*
 * Shows a divider with a question and, under it, one button for each action that `helperCopy`
 * offers for the current kind of device. A press only pushes the action's route; no sign-in takes
 * place here.
 */
import { useRouter } from 'expo-router';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { helperCopy } from '#/components/deviceLink/helperCopy';
import { QrCodeIcon } from '#/components/icons/QrCodeIcon';
import { Text } from '#/components/Text';
import { identity } from '#/device/identity';

const { kind } = identity.device;

/** Ways to sign in with the help of a device that is signed in already. */
export function QrSignInSection() {
  const router = useRouter();
  // A kind other than phone or tablet, an unknown one included, gets the copy for a computer, so
  // there is a question in each case.
  const { question, actions } = helperCopy(kind === 'phone' || kind === 'tablet' ? kind : 'computer');
  return (
    <View className="mt-4 gap-3">
      <View className="flex-row items-center gap-3">
        <View className="h-px flex-1 bg-outline-200" />
        <Text testID="qr-sign-in-question" className="text-sm text-typography-500">
          {question}
        </Text>
        <View className="h-px flex-1 bg-outline-200" />
      </View>
      {actions.map(({ label, href }, index) => (
        <Button
          key={label}
          variant="outline"
          size="lg"
          className="w-full"
          testID={index === 0 ? 'qr-sign-in-button' : `qr-sign-in-button-${index}`}
          onPress={() => router.push(href)}
        >
          <ButtonIcon as={QrCodeIcon} />
          <ButtonText>{label}</ButtonText>
        </Button>
      ))}
    </View>
  );
}
