/*
 * Shows what a set will contain before it is created: the patient and appointment totals, then the
 * clinics, then the accounts. It holds no state and requests nothing; all data comes in through
 * `preview`. Two ways of formatting meet here: the counts go through the application's own
 * `formatNumber`, while the sample line under a clinic uses that clinic's locale, currency and
 * time zone, so that the reader sees how its amounts and dates will look.
 */
import type { AppReviewPreview } from '@quorvelane/superadmin-db/appReview';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { serverNow } from '#/library/api/serverClock';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { labelOf } from '../labelOf';
import { APP_REVIEW_COPY, MARKET_LABELS, PERSONA_LABELS, rolesText } from './appReviewTexts';

const { totals, clinics, accounts } = APP_REVIEW_COPY.preview;
const { patients, emptyClinic } = APP_REVIEW_COPY.set;
/**
 * Four digits, so that the sample also shows the grouping sign in locales that group thousands, as
 * in 1,250.
 */
const SAMPLE_AMOUNT = 1250;

/** Isolates a text's direction, so that the signs of a currency or date stay on its own side of the dot. */
const isolate = (text: string) => `\u2068${text}\u2069`;

/** An amount and today's date, as the clinic's locale writes them. */
const sampleOf = ({ locale, currency, timezone }: AppReviewPreview['organizations'][number]) => {
  const { currencyFormatterOf, fullDateFormatter } = createLocaleFormatters({ locale, timeZone: timezone });
  // The date is formatted in the clinic's time zone, so near midnight clinics in different zones
  // can show different days for the same moment.
  const texts = [currencyFormatterOf(currency).format(SAMPLE_AMOUNT), fullDateFormatter.format(serverNow())];
  // Each text is isolated before the join, which leaves the dot outside both isolates.
  return texts.map(isolate).join(' · ');
};

const small = 'text-typography-500 text-xs';

/** The clinics and accounts that each copy of a set will have. */
export function AppReviewPreviewCard({ preview }: { preview: AppReviewPreview }) {
  const { formatNumber } = useNumberFormat();
  const { organizations, personas } = preview;
  return (
    <View testID="app-review-preview" className="gap-3 rounded-lg border border-outline-200 p-4">
      <Text className={small}>
        {totals(formatNumber(preview.totals.patients), formatNumber(preview.totals.appointments))}
      </Text>
      <Text role="heading" className="font-semibold text-sm">
        {clinics}
      </Text>
      {organizations.map((clinic) => {
        // `key` serves as the React key, the badge and part of two test ids, so it must be unique
        // among the clinics.
        const { key, name, city, market, patientCount } = clinic;
        // A clinic with 0 patients gets its own wording instead of a count of zero.
        const size = patientCount > 0 ? patients(formatNumber(patientCount)) : emptyClinic;
        return (
          <View key={key} testID={`app-review-preview-clinic-${key}`} className="gap-0.5">
            <View className="flex-row items-center gap-2">
              <Badge tone="neutral">{key}</Badge>
              <Text className="shrink font-semibold text-sm">{name}</Text>
            </View>
            <Text className={small}>{`${city}، ${labelOf(MARKET_LABELS, market)} · ${size}`}</Text>
            <Text testID={`app-review-preview-sample-${key}`} className={small}>
              {sampleOf(clinic)}
            </Text>
          </View>
        );
      })}
      <View className="h-px bg-outline-200" />
      <Text role="heading" className="font-semibold text-sm">
        {accounts}
      </Text>
      {personas.map(({ key, name, memberships }) => (
        <View key={key} testID={`app-review-preview-persona-${key}`}>
          <Text className="text-sm">{`${labelOf(PERSONA_LABELS, key)}: ${name}`}</Text>
          <Text className={small}>{rolesText(memberships, formatNumber)}</Text>
        </View>
      ))}
    </View>
  );
}
