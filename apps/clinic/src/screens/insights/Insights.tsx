/*
 * Shows the insights screen: a header with a currency choice, then either the single reason why
 * there are no figures or the period selector with the figures below it. Insights asks useObstacle
 * first and mounts ClinicFigures only when nothing stands in the way. The chosen currency and
 * period live in insightsOptions, which the selectors write to and the components here subscribe
 * to. Rights are judged in two steps: missing rights for counts replace the whole screen, while
 * missing rights for sums only remove the currency choice from the header.
 */
import { useValue } from '@legendapp/state/react';
import { useEffect, useMemo, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useToday } from '#/components/dates/useToday';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { ScreenHeader } from '#/components/ScreenHeader';
import { useLiveSuspenseQuery, useSystemStatus } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { useEnsureOfferedViewCurrency } from '#/records/money/rates/convertedTotals/viewCurrencies';
import { plainDateFromStored } from '#/utils/plainDates';
import { CurrencyAlerts } from './CurrencyAlerts';
import { createBuildPatientCountQuery } from './createBuildPatientCountQuery';
import { EmptyStateNoPatients } from './EmptyStateNoPatients';
import { ShownPeriod } from './figures/ShownPeriod';
import { useFiguresReader } from './figures/useInsightsFigures';
import { HeaderCurrencySelector } from './HeaderCurrencySelector';
import { insightsOptions } from './insightsOptions';
import { MissingRights } from './MissingRights';
import { InsightsBody } from './panels/InsightsBody';
import { createBuildEarliestDateQuery } from './period/createBuildEarliestDateQuery';
import { type LimitsByType, periodLimitsOf } from './period/periodChoices';
import { RangeSelector } from './period/RangeSelector';
import { useInsightsCurrency } from './useInsightsCurrency';
import { useInsightsRights } from './useInsightsRights';

/** What the clinic earns and spends in a period, in one currency. */
export function Insights() {
  const { trackEvent } = useTracking();
  useEffect(() => trackEvent('nav:viewed_insights'), [trackEvent]);
  // Gives the hook the selected currency and a way to replace it, so a correction lands in the
  // same shared option that the header selector writes.
  useEnsureOfferedViewCurrency(useValue(insightsOptions.selectedCurrency), (currency) =>
    insightsOptions.selectedCurrency.set(currency),
  );
  const currency = useInsightsCurrency();
  const { missingForSums } = useInsightsRights();
  const obstacle = useObstacle();
  return (
    <View className="flex-1 bg-background-50">
      <ScreenHeader
        title="الإحصائيات"
        onBack={null}
        headerRight={() => !obstacle && missingForSums.length === 0 && <HeaderCurrencySelector value={currency} />}
      />
      {obstacle ? <View className="flex-1 items-center justify-center p-8">{obstacle}</View> : <ClinicFigures />}
    </View>
  );
}

/** Says why there are no figures at all; null where there are. */
const useObstacle = () => {
  const { organizationId } = useOrganization();
  // The factory returns a new function on every call; the memo keeps one until the organization
  // changes.
  const build = useMemo(() => createBuildPatientCountQuery(organizationId), [organizationId]);
  const [patients] = useLiveSuspenseQuery(build, 'insights:patient-count').data;
  const { isFirstSyncCompleted } = useSystemStatus();
  const { missingForCounts } = useInsightsRights();
  // The order matters: rights come first, as waiting for the sync wouldn't help a member who lacks
  // them, and the patient count comes last, as zero means an empty clinic only once the first sync
  // is complete. All hooks run above these returns, so their order stays the same.
  if (missingForCounts.length > 0) return <MissingRights name="الإحصائيات" rights={missingForCounts} />;
  // During the first sync, the profit of a part of the clinic would look like that of the whole.
  if (!isFirstSyncCompleted) return <FirstSyncState name="العيادة" />;
  // A missing row gives NaN, which isn't 0, so only a real count of zero shows the empty state.
  return Number(patients?.count) === 0 ? <EmptyStateNoPatients /> : null;
};

/**
 * A component of its own, so the earliest date is queried only once no obstacle is left.
 */
function ClinicFigures() {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildEarliestDateQuery(organizationId), [organizationId]);
  const [earliest] = useLiveSuspenseQuery(build, 'insights:earliest-date').data;
  const earliestDate = earliest?.earliest_date;
  const today = useToday();
  // Depends on today as well, so a screen left open past midnight gets new limits.
  const limits = useMemo(() => periodLimitsOf(today, plainDateFromStored(earliestDate)), [today, earliestDate]);
  // True once the content has moved from the top; it draws the line under the period selector,
  // which stays in place above the scroll view.
  const [isScrolled, setIsScrolled] = useState(false);
  return (
    <>
      <View
        className={`border-b px-edge pb-3 md:items-start ${isScrolled ? 'border-outline-200' : 'border-transparent'}`}
      >
        <PeriodChoice limits={limits} />
      </View>
      <ScrollView
        className="flex-1"
        testID="insights"
        scrollEventThrottle={50}
        onScroll={({ nativeEvent }) => setIsScrolled(nativeEvent.contentOffset.y > 0)}
      >
        <ShownPeriod>
          <InsightsBody alerts={<CurrencyAlerts />} />
        </ShownPeriod>
      </ScrollView>
    </>
  );
}

/**
 * Subscribes to the range here, so that ClinicFigures needn't do so itself.
 */
function PeriodChoice({ limits }: { limits: LimitsByType }) {
  return (
    <RangeSelector
      value={useValue(insightsOptions.rangeValue)}
      onAim={useFiguresReader()}
      onChange={(chosen) => insightsOptions.rangeValue.set(chosen)}
      limits={limits}
    />
  );
}
