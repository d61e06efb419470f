/*
 * Loads all capabilities with one query and shows a card for each, under a line with the recent
 * activity. The answer's shared figures, the active installs and the `preRegistry` counts, are
 * handed to every card, as is the permission to change levels. Refreshing belongs to the parent,
 * which supplies the control for the scroll view.
 */
import Layers from 'lucide-react-native/icons/layers';
import { ScrollView, View } from 'react-native';
import { LoadingState } from '#/components/LoadingState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import type { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { CapabilityCard } from './CapabilityCard';
import { useClientCapabilities } from './capabilityData';

const nothing = stateIcon(Layers);
/**
 * Stands in when the answer has no `preRegistry`. Its 0 sessions make each card leave out that
 * line.
 */
const NOBODY = { sessions: 0, users: 0, organizations: 0, byVariant: {} };

type Props = { canUpdate: boolean; refresh: Pick<ReturnType<typeof useSuperadminRefresh>, 'refreshControl'> };

/** The capabilities that the application's versions have or lack, and how many devices are still in use. */
export function CapabilityList({ canUpdate, refresh }: Props) {
  const query = useClientCapabilities(true);
  const { formatNumber, sayNumber } = useNumberFormat();
  const { data } = query;
  // Checked before the missing data, or a query that ended without an answer would look as if it
  // were still loading.
  if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر تحميل الميزات" />;
  if (!data) return <LoadingState />;
  const { capabilities, windowDays, active, preRegistry = NOBODY } = data;
  // Every second card is shaded: index 0 has no background, index 1 has one. With no capabilities
  // the activity line remains, and the empty state fills the rest, for which the content container
  // must `grow`.
  return (
    <ScrollView refreshControl={refresh.refreshControl} contentContainerClassName="grow pb-10">
      <Text testID="active-installs" className="border-outline-200 border-b px-4 py-3 text-sm text-typography-700">
        {`النشاط خلال آخر ${formatNumber(windowDays)} يومًا — الأجهزة: ${sayNumber(active.installs)} · المستخدمون: ${sayNumber(active.users)}`}
      </Text>
      {capabilities.map((capability, index) => (
        <View key={capability.token} className={index % 2 ? 'bg-background-50' : undefined}>
          <CapabilityCard
            capability={capability}
            activeInstalls={active.installs}
            preRegistry={preRegistry}
            canUpdate={canUpdate}
          />
        </View>
      ))}
      {capabilities.length === 0 && (
        <View className="flex-1 items-center justify-center p-6">
          <NonIdealState
            icon={nothing}
            title="لا توجد ميزات معرَّفة"
            subtitle="تظهر هنا كل ميزة يحتاج الخادم إلى معرفة دعم الإصدار لها"
          />
        </View>
      )}
    </ScrollView>
  );
}
