/*
 * Draws a faded decoy code with a title and a button on top, for the times when no real code may
 * be seen. The caller decides what the button does, such as revealing or reloading a code. The
 * decoy is hidden from screen readers and ignores touches, which leaves the button as the only
 * control.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { BrandedQrCode } from '#/components/BrandedQrCode';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import type { IconComponent } from '#/components/Icon';
import { Text } from '#/components/Text';
import { createDecoyDeviceLinkQr } from '#/library/deviceLink/qr';

type Props = { title: string; actionLabel: string; actionIcon: IconComponent; onAction: () => void; testID: string };

/** Stands in place of a sign-in code that isn't shown. The faded code behind the button is a decoy. */
export function ConcealedQrCode({ title, actionLabel, actionIcon, onAction, testID }: Props) {
  // The function itself is passed, so it runs once on mount and the decoy stays the same through
  // later renders.
  const [decoy] = useState(createDecoyDeviceLinkQr);
  return (
    <View testID={testID} className="items-center justify-center">
      <View aria-hidden testID="device-link-qr-placeholder" className="pointer-events-none opacity-20">
        <BrandedQrCode value={decoy} size={232} />
      </View>
      <View className="absolute items-center gap-3 rounded-xl bg-background-0 p-4 shadow-lg">
        <Text className="text-center font-bold">{title}</Text>
        <Button testID={`${testID}-action`} onPress={onAction}>
          <ButtonIcon as={actionIcon} />
          <ButtonText>{actionLabel}</ButtonText>
        </Button>
      </View>
    </View>
  );
}
