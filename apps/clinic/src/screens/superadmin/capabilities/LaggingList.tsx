/*
 * Loads the installs that lack one capability and writes a line of text for each group: first its
 * build, then its reach and when it was last seen. It queries on mounting, which `CapabilityCard`
 * does only when the list is expanded.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import { View } from 'react-native';
import { LoadingState } from '#/components/LoadingState';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { useShortDate } from '#/library/locale/useShortDate';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { useLaggingInstalls } from './capabilityData';
import { variantLabel } from './capabilityTexts';

/** The installs that lack a capability, those of one build together. */
export function LaggingList({ token }: { token: string }) {
  const query = useLaggingInstalls(token);
  const { sayNumber } = useNumberFormat();
  const shortDate = useShortDate();
  const groups = query.data;
  if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر تحميل الأجهزة" />;
  if (!groups) return <LoadingState />;
  // An empty answer is a result of its own, and is told apart from `undefined`, which means that
  // the data is still loading.
  if (groups.length === 0) {
    return (
      <Text testID={`lagging-empty-${token}`} className="text-sm text-typography-500">
        كل الأجهزة النشطة تدعم هذه الميزة.
      </Text>
    );
  }
  return (
    <View testID={`lagging-list-${token}`} className="gap-1.5">
      {groups.map(({ variant, appVersion, bundleId, nativeBuild, installs, users, lastSeenAt }) => {
        // A missing version or bundle id gets a substitute text, so that each line keeps its three
        // parts. Latin identifiers are isolated, or the Arabic around them could reorder their
        // characters.
        const build = [
          variantLabel(variant),
          appVersion ? isolateLtr(appVersion) : '؟',
          bundleId ? isolateLtr(bundleId) : 'إصدار قديم بلا معرّف',
        ];
        const reach = [
          `الأجهزة: ${sayNumber(installs)}`,
          `المستخدمون: ${sayNumber(users)}`,
          `آخر ظهور: ${shortDate(lastSeenAt, { withTime: true })}`,
        ];
        // `nativeBuild` isn't displayed but belongs in the key, as two groups may differ in
        // nothing else. `join` writes null as nothing and keeps the commas, so positions stay
        // distinct: `ios`, null, null, 7 gives `ios,,,7`.
        return (
          <Text key={[variant, appVersion, bundleId, nativeBuild].join()} className="text-typography-700 text-xs">
            {`${build.join(' · ')} — ${reach.join(' · ')}`}
          </Text>
        );
      })}
    </View>
  );
}
