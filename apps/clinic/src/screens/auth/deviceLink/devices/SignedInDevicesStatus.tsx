/*
 * Explains why the device list is empty and offers the fitting way on. An error that calls for
 * step-up leads to an identity check and then a reload, while other errors offer a plain retry.
 * The button is disabled while a refetch runs.
 */
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Waiting } from '#/components/deviceLink/Waiting';
import { useRequestStepUp } from '#/components/permissions/stepUp';
import { Text } from '#/components/Text';
import { forReader, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { isServerRefusal, stepUpReason } from './sessionErrors';

/**
 * The masculine wording comes first and the feminine second; `forReader` picks one when rendering.
 */
const STEP_UP = gendered(
  'لعرض الأجهزة التي سجّلت الدخول، أكّد هويتك بالتحقق بخطوتين. سيُسجَّل بذلك الخروج من أجهزتك التي لم تُكمل التحقق بخطوتين.',
  'لعرض الأجهزة التي سجّلت الدخول، أكّدي هويتك بالتحقق بخطوتين. سيُسجَّل بذلك الخروج من أجهزتك التي لم تُكمل التحقق بخطوتين.',
);
const REFUSED = gendered('تعذّر تحميل الأجهزة. حاول مرة أخرى.', 'تعذّر تحميل الأجهزة. حاولي مرة أخرى.');
const UNANSWERED = gendered(
  'تعذّر تحميل الأجهزة. تحقّق من اتصالك بالإنترنت.',
  'تعذّر تحميل الأجهزة. تحقّقي من اتصالك بالإنترنت.',
);

type Props = { isPending: boolean; error: unknown; isRefetching: boolean; onRetry: () => void };

/** Stands in place of the list of devices while it loads, and after a failure. */
export function SignedInDevicesStatus({ isPending, error, isRefetching, onRetry }: Props) {
  const gender = useReaderGender();
  const requestStepUp = useRequestStepUp();
  if (isPending) return <Waiting />;
  // Loaded without an error, so there is nothing to explain.
  if (!error) return null;
  const wantsStepUp = Boolean(stepUpReason(error));
  // Reloads only if the identity check succeeds; otherwise the message and the button stay for
  // another try.
  const prove = async () => {
    if (await requestStepUp({ reason: 'لعرض الأجهزة التي سجّلت الدخول' })) onRetry();
  };
  // A refusal means that the server did answer, so only the other case tells the user to check the
  // connection.
  const failure = isServerRefusal(error) ? REFUSED : UNANSWERED;
  return (
    <View className="items-start gap-3 p-4">
      <Text role="alert">{forReader(wantsStepUp ? STEP_UP : failure, gender)}</Text>
      <Button
        size="sm"
        variant="outline"
        isDisabled={isRefetching}
        testID={wantsStepUp ? 'signed-in-devices-step-up' : 'signed-in-devices-retry'}
        onPress={wantsStepUp ? prove : onRetry}
      >
        <ButtonText>{wantsStepUp ? 'تأكيد الهوية' : 'إعادة المحاولة'}</ButtonText>
      </Button>
    </View>
  );
}
