/*
 * Shows a floating card that asks whether usage data may be collected, with a link to the privacy
 * policy. Both answers go straight to `setAnalyticsOptOut`; the component stores nothing and
 * doesn't hide itself, so its caller decides when it is shown.
 */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button, ButtonText } from '#/components/Button';
import { ExternalLink } from '#/components/links/ExternalLink';
import { Text } from '#/components/Text';
import { setAnalyticsOptOut } from '#/library/analytics/analyticsChoice';
import { useLegalUrls } from '#/library/links/useLegalUrls';

/** Asks for consent to usage analytics, where it is required. Refusing is as easy as accepting. */
export default function ConsentBanner() {
  // The card keeps at least 12 from the lower edge: an inset of 34 gives 34, an inset of 0 gives
  // 12.
  const { bottom } = useSafeAreaInsets();
  const { privacyUrl } = useLegalUrls();

  // Builds both buttons, so they share size and style. The flag means refusal, hence accepting
  // passes false and refusing passes true.
  const answer = (testID: string, label: string, optOut: boolean) => (
    <Button className="flex-1 md:min-w-20 md:flex-none" testID={testID} onPress={() => setAnalyticsOptOut(optOut)}>
      <ButtonText>{label}</ButtonText>
    </Button>
  );
  return (
    <View
      testID="consent-banner"
      accessibilityRole="summary"
      className="absolute inset-x-3 rounded-xl border border-outline-200 bg-background-0 p-4 shadow-lg md:start-6 md:end-auto md:w-[26rem]"
      style={{ bottom: Math.max(bottom, 12) }}
    >
      <Text role="heading" className="font-semibold text-lg">
        بيانات الاستخدام
      </Text>
      <Text className="mt-1 text-sm text-typography-700">
        بموافقتك نجمع بيانات عن طريقة استخدام التطبيق لنفهمها ونحسّن التطبيق. يمكنك تغيير اختيارك في أي وقت من الإعدادات.
      </Text>
      <View className="mt-4 flex-row items-center gap-2">
        {answer('consent-banner-accept', 'قبول', false)}
        {answer('consent-banner-reject', 'رفض', true)}
        <ExternalLink href={privacyUrl} testID="consent-banner-privacy" className="min-h-11 justify-center px-3">
          <Text className="text-sm text-typography-600 underline">سياسة الخصوصية</Text>
        </ExternalLink>
      </View>
    </View>
  );
}
