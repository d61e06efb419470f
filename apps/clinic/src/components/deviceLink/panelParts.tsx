/*
 * Holds the pieces that panels show at the end of linking a device: success, success with a button
 * to leave, and an end without sign-in. They keep no state; the panel around them passes the
 * message and decides what each press does.
 */
import CircleCheck from 'lucide-react-native/icons/circle-check';
import { View } from 'react-native';
import { Button, ButtonText } from '../Button';
import { Icon } from '../Icon';
import { Text } from '../Text';

export const DeviceLinkSuccess = ({ message }: { message: string }) => (
  <View testID="device-link-success" className="items-center gap-3">
    <Icon as={CircleCheck} className="size-10 text-success-700" />
    <Text className="text-center">{message}</Text>
  </View>
);

export const SignedInElsewhere = ({ onDone }: { onDone: () => void }) => (
  <View className="gap-4">
    <DeviceLinkSuccess message="تم تسجيل الدخول على الجهاز الآخر." />
    <Button onPress={onDone} testID="device-link-done">
      <ButtonText>تم</ButtonText>
    </Button>
  </View>
);

/**
 * Without onRestart, NotSignedIn offers only the way back. Pass it where a new code can be made on
 * this device, since its button promises exactly that.
 */
type EndProps = { message: string; onBack: () => void; onRestart?: () => void };

/** The request has ended without signing in the other device. */
export const NotSignedIn = ({ message, onBack, onRestart }: EndProps) => (
  <View className="gap-4">
    <Text role="alert" testID="device-link-approver-message" className="text-center">
      {message}
    </Text>
    {onRestart && (
      <Button onPress={onRestart} testID="device-link-new-invite">
        <ButtonText>إنشاء رمز جديد</ButtonText>
      </Button>
    )}
    <Button variant="outline" action="secondary" onPress={onBack}>
      <ButtonText>رجوع</ButtonText>
    </Button>
  </View>
);

export const FINISHING = 'بانتظار إكمال تسجيل الدخول على الجهاز الآخر…';
