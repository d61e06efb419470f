/*
 * Turns the phase of a sign-in that awaits another device into what the user sees: a wait, a
 * number to match, a countdown or a failure with a way onward. It holds no sign-in state itself;
 * the parent passes the phase and the restart action. The countdown sits in a component of its
 * own, so its hooks run only during that phase.
 */
import { useRouter } from 'expo-router';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Waiting } from '#/components/deviceLink/Waiting';
import { useResendCountdown } from '#/components/forms/useResendCountdown';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import type { RequesterPhase } from '#/library/deviceLink/RequesterLink';
import { useLocale } from '#/library/locale/LocaleProvider';
import { secondsPhrase } from '#/library/locale/retryAfterPhrase';
import { usePluralFormatting } from '#/library/locale/usePluralFormatting';

/**
 * Keyed by the reasons of the failed phase, so a reason added there without a text here fails type
 * checking.
 */
const FAILURES: Readonly<Record<Extract<RequesterPhase, { phase: 'failed' }>['reason'], string>> = {
  expired: 'انتهت صلاحية الرمز قبل الموافقة عليه.',
  rejected: 'رُفض تسجيل الدخول من الجهاز الآخر.',
  cancelled: 'أُلغي تسجيل الدخول من الجهاز الآخر.',
  rate_limited: 'محاولات كثيرة لتسجيل الدخول برمز QR. انتظر بضع دقائق ثم حاول مجددًا.',
  capture_failed:
    'لم نتمكّن من إكمال تسجيل الدخول برمز QR على هذا الجهاز. أرسلنا إليك رمز تحقق عبر واتساب، سجّل الدخول به بدلًا من ذلك.',
  error: 'تعذّر إكمال تسجيل الدخول. حاول مرة أخرى.',
};

type Props = { phase: RequesterPhase; restartLabel: string; onRestart: () => void };

/** The progress of a sign-in that another device approves. */
export function RequesterStatus({ phase, restartLabel, onRestart }: Props) {
  const { numberFormatter } = useLocale();
  const router = useRouter();
  switch (phase.phase) {
    // `QrSignInScreen` draws its own reload panel for an expired code before it gets here.
    case 'code_expired':
      return null;
    case 'starting':
    case 'showing_code':
      return <Waiting />;
    case 'signing_in':
    case 'signed_in':
      return <Waiting testID="device-link-signing-in" text="جارٍ تسجيل الدخول…" />;
    case 'cooling_down':
      return <CoolingDown retryAt={phase.retryAt} />;
    case 'waiting_for_approval':
      // Compared with `undefined` and not by truthiness, so a code of 0 would still be shown. The
      // number is written in the digits of the user's locale.
      return phase.matchCode === undefined ? (
        <Waiting testID="device-link-waiting" text="تم مسح الرمز. وافق على تسجيل الدخول من جهازك الآخر." />
      ) : (
        <View testID="device-link-waiting" className="items-center gap-3">
          <Text className="text-center">اختر هذا الرقم على جهازك المسجَّل الدخول:</Text>
          <Text testID="device-link-match-code" className="font-bold text-6xl">
            {numberFormatter.format(Number(phase.matchCode))}
          </Text>
        </View>
      );
    case 'failed': {
      // A new QR code is no help in this case, because the text refers the user to a verification
      // code already sent. The button therefore leads to the sign-in page, and `replace` keeps
      // this screen out of the way back.
      const needsCode = phase.reason === 'capture_failed';
      return (
        <View role="alert" testID="device-link-failed" className="items-center gap-4">
          <Icon as={CircleAlert} className="size-10 text-error-700" />
          <Text className="text-center">{FAILURES[phase.reason]}</Text>
          <Button
            testID={needsCode ? 'device-link-sign-in-with-code' : 'device-link-restart'}
            onPress={needsCode ? () => router.replace('/auth/sign-in') : onRestart}
          >
            <ButtonText>{needsCode ? 'تسجيل الدخول برمز التحقق' : restartLabel}</ButtonText>
          </Button>
        </View>
      );
    }
  }
}

function CoolingDown({ retryAt }: { retryAt: number }) {
  const formatting = usePluralFormatting();
  // Counts down to `retryAt`. This component only displays the wait and starts no retry itself.
  const seconds = useResendCountdown(retryAt);
  return (
    <Waiting
      testID="device-link-cooling-down"
      text={`طُلب رمز تحقق لهذا الحساب قبل قليل. سنحاول مجددًا خلال ${secondsPhrase(seconds, formatting)}.`}
    />
  );
}
