/*
 * Lays out one review card: a banner with the risk band and trigger, the account's facts, the
 * signals with their evidence, and any related accounts. Everything comes from the card except the
 * new assessment, which is requested for userId through a mutation. Parts without data disappear,
 * apart from the signals, where an empty list is stated in words. Names, addresses and domains are
 * isolated so that they don't disturb the Arabic text around them.
 */
import { arabicLine, isolate, isolateLtr } from '@quorvelane/domain/arabic';
import type { ReviewSignal, RiskBand, SignupReviewCard } from '@quorvelane/superadmin-db/signUpReviews';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { errorMessage } from '#/components/forms/errorMessage';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { Text } from '#/components/Text';
import { useShortDate } from '#/library/locale/useShortDate';
import { mergeClasses } from '#/utils/mergeClasses';
import { PatientSampleSection } from './PatientSampleSection';
import { useRescoreSignupReview } from './reviewData';
import {
  accountName,
  GATE_DECISION_LABELS,
  REVIEW_STATUS_LABELS,
  RISK_BAND_CLASSES,
  RISK_BAND_LABELS,
  signalLabel,
  TRIGGER_LABELS,
} from './reviewTexts';

/**
 * Text colours for the banner, chosen by the same band as its RISK_BAND_CLASSES, so the two maps
 * have to be changed together to stay readable.
 */
const inks: Record<RiskBand, string> = {
  high: 'text-error-800',
  elevated: 'text-warning-800',
  low: 'text-typography-700',
};

/**
 * A falsy value removes the whole row, label included, which lets callers write conditions such as
 * email && … without a check of their own. Strings are wrapped in Text, because React Native can't
 * render bare strings inside a View; other nodes, such as a phone number, are placed as they are.
 */
const Fact = ({ label, value }: { label: string; value: ReactNode }) =>
  value ? (
    <View className="min-h-7 flex-row items-center justify-between gap-4">
      <Text className="shrink-0 text-typography-500 text-xs">{label}</Text>
      {typeof value === 'string' ? <Text className="min-w-0 shrink text-sm">{value}</Text> : value}
    </View>
  ) : null;

function SignalRow({ signal: { id, logOdds, evidence } }: { signal: ReviewSignal }) {
  // The sign tells which way the evidence points: -0.8 counts in the account's favour and gets the
  // success tone, while 0.8 gets the error tone. Exactly zero falls on the error side.
  const isGood = logOdds < 0;
  return (
    <View testID={`signal-${id}`} className="flex-row flex-wrap items-center gap-x-2.5 gap-y-0.5">
      <Badge tone={isGood ? 'success' : 'error'}>{signalLabel(id)}</Badge>
      <Text className={mergeClasses('min-w-0 shrink text-sm', isGood && 'text-typography-600')}>{evidence}</Text>
    </View>
  );
}

const Heading = ({ title }: { title: string }) => (
  <Text role="heading" className="font-semibold text-sm">
    {title}
  </Text>
);

/** An account's contacts, the evidence for and against it, and related accounts. */
export function CardBody({ card, userId }: { card: SignupReviewCard; userId: string }) {
  const { band, status, trigger, email, phone, signedUpAt, gateDecision, signals, siblings } = card;
  const shortDate = useShortDate();
  // mutate doesn't return a promise to catch, so a failure arrives through error and is shown
  // above the signals, which stay visible.
  const { mutate: rescore, isPending, error } = useRescoreSignupReview();
  // The review status steers two parts in opposite ways: a pending card offers a new assessment
  // and hides the status row, while a decided card shows the row without the button. The patient
  // sample section appears once if at least one signal says that its sample was withheld, however
  // many do. A related account's ID is passed to accountName along with the account itself.
  return (
    <View className="gap-4">
      <View>
        <View
          className={mergeClasses(
            'mb-2 flex-row flex-wrap items-center justify-between gap-x-4 rounded-md border px-3 py-2',
            RISK_BAND_CLASSES[band],
          )}
        >
          <Text className={mergeClasses('font-semibold text-sm', inks[band])}>{RISK_BAND_LABELS[band]}</Text>
          <Text className={mergeClasses('text-xs', inks[band])}>{TRIGGER_LABELS[trigger]}</Text>
        </View>
        <Fact
          label="البريد الإلكتروني"
          value={email && <Text className="min-w-0 shrink text-sm">{isolateLtr(email)}</Text>}
        />
        <Fact label="رقم الهاتف" value={phone && <PhoneNumber value={phone} className="text-sm" />} />
        <Fact label="وقت التسجيل" value={shortDate(signedUpAt, { withTime: true })} />
        <Fact label="قرار التسجيل" value={gateDecision && GATE_DECISION_LABELS[gateDecision]} />
        <Fact label="المراجعة" value={status !== 'pending' && REVIEW_STATUS_LABELS[status]} />
      </View>
      <View className="gap-2">
        <View className="flex-row items-center justify-between gap-4">
          <Heading title="الأدلّة" />
          {status === 'pending' && (
            <Button
              variant="link"
              size="xs"
              className="-me-2.5"
              isLoading={isPending}
              onPress={() => rescore(userId)}
              testID="rescore-signup-review"
            >
              <ButtonIcon as={RefreshCw} />
              <ButtonText>إعادة التقييم</ButtonText>
            </Button>
          )}
        </View>
        {error && (
          <Text role="alert" className="text-error-600 text-sm">
            {errorMessage(error, 'تعذّرت إعادة التقييم')}
          </Text>
        )}
        {signals.length === 0 && <Text className="text-sm text-typography-500">لا توجد أدلّة مسجّلة</Text>}
        {signals.map((signal) => (
          <SignalRow key={signal.id} signal={signal} />
        ))}
        {signals.some(({ detail }) => detail?.sampleWithheld) && <PatientSampleSection userId={userId} />}
      </View>
      {siblings.length > 0 && (
        <View className="gap-1">
          <Heading title="حسابات مرتبطة" />
          {siblings.map((sibling) => (
            <Text key={sibling.userId} testID={`sibling-${sibling.userId}`} className="text-sm">
              {arabicLine(`• ${isolate(accountName(sibling, sibling.userId))}`)}
            </Text>
          ))}
        </View>
      )}
    </View>
  );
}
