/*
 * Arranges the insights screen: the headline figures, then a grid of panels. Each panel is
 * described by a constant that pairs its content with its title, tooltip and header control. The
 * member's rights decide which panels appear, and the width of the screen decides their order and
 * columns. Contents take no props: they read the figures and options themselves, and a header
 * control reaches its content only through the shared option.
 */
import type { ComponentProps, ComponentType, ReactNode } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { InsightPanel } from '#/components/panels/InsightPanel';
import { useIsAtLeast } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';
import { useShownPeriod } from '../figures/ShownPeriod';
import { insightsOptions } from '../insightsOptions';
import { MissingRights } from '../MissingRights';
import { useInsightsRights } from '../useInsightsRights';
import { BreakdownModeToggle } from './BreakdownModeToggle';
import { DoctorPerformance, DoctorPerformanceModeMenu } from './DoctorPerformance';
import { ExpenseByCategory } from './ExpenseByCategory';
import { HeadlineFigures } from './HeadlineFigures';
import { MostPerformedTreatmentTypes } from './MostPerformedTreatmentTypes';
import { ProfitByCategory } from './ProfitByCategory';
import { TopPatients } from './TopPatients';
import { TreatmentStats } from './TreatmentStats';

/**
 * What `InsightPanel` needs, less what the grid supplies itself, plus the component to render
 * inside. The title also serves as the React key, so titles must differ.
 */
type InsightItem = Omit<ComponentProps<typeof InsightPanel>, 'children' | 'className'> & { component: ComponentType };

/**
 * The two breakdowns may add up differently: as the tooltip says, the one by category covers only
 * treatments that began in the period.
 */
const PROFIT: InsightItem = {
  component: ProfitByCategory,
  title: 'الأرباح',
  tooltip:
    'ما دفعه المرضى على المعالجات، بعد نفقاتها وحصص أطبائها. لا تُحسم هنا النفقات العامة كالإيجار. حسب الفئة تُعرض المعالجات التي بدأت في هذه الفترة فقط.',
  headerRight: <BreakdownModeToggle mode$={insightsOptions.profitByCategoryMode} />,
};
const EXPENSES: InsightItem = {
  component: ExpenseByCategory,
  title: 'النفقات',
  tooltip: 'نفقات العيادة المدفوعة في هذه الفترة. حسب الخدمة تُعرض المسجّلة منها على معالجات فقط.',
  headerRight: <BreakdownModeToggle mode$={insightsOptions.expenseBreakdownMode} />,
};
/**
 * The header menu and the ring share `doctorPerformanceMode`, so the menu needs no callback from
 * here.
 */
const DOCTORS: InsightItem = {
  component: DoctorPerformance,
  title: 'أداء الأطباء',
  tooltip:
    'من معالجات كل طبيب التي لها حركة مالية في هذه الفترة. ربحها ما يبقى منها للعيادة، قبل النفقات العامة كالإيجار.',
  headerRight: <DoctorPerformanceModeMenu />,
};
const PATIENTS: InsightItem = {
  component: TopPatients,
  title: 'الأكثر دفعًا',
  tooltip: 'مجموع دفعات كل مريض في هذه الفترة، من دون ما أودعه رصيدًا.',
};
const TREATMENTS: InsightItem = {
  component: TreatmentStats,
  title: 'حالة المعالجات',
  tooltip: 'المعالجات التي بدأت في هذه الفترة.',
};
const SERVICES: InsightItem = {
  component: MostPerformedTreatmentTypes,
  title: 'الأكثر إجراءً',
  tooltip: 'أكثر الخدمات تكرارًا بين المعالجات التي بدأت في هذه الفترة.',
};

/**
 * The order for one or two columns. In two, the pairs are profit and expenses, doctors and
 * patients, then treatments and services.
 */
const ITEMS = [PROFIT, EXPENSES, DOCTORS, PATIENTS, TREATMENTS, SERVICES];
/** The order of the panels in rows of three: money above, and below it what was done for that. */
const ITEMS_IN_ROWS = [PROFIT, EXPENSES, DOCTORS, TREATMENTS, SERVICES, PATIENTS];

/** The panels for members who may not read all of the clinic's money. */
const ITEMS_WITHOUT_MONEY = [TREATMENTS, SERVICES];

/** All figures of the chosen period: the answer first, then what it is made of. `alerts` say what limits them. */
export function InsightsBody({ alerts }: { alerts?: ReactNode }) {
  const hasTwoColumns = useIsAtLeast('md');
  const hasThreeColumns = useIsAtLeast('xl');
  const { missingForSums } = useInsightsRights();
  const { key } = useShownPeriod();
  // One missing right is enough to replace the headline with the notice and to leave out the four
  // panels about money.
  const isWithoutMoney = missingForSums.length > 0;
  const items = isWithoutMoney ? ITEMS_WITHOUT_MONEY : hasThreeColumns ? ITEMS_IN_ROWS : ITEMS;
  // The widest match is tested first, since a screen that reaches `xl` also reaches `md`. Six
  // panels make two rows at a third each, three rows at a half, or a single column.
  const width = hasThreeColumns ? 'w-1/3' : hasTwoColumns ? 'w-1/2' : 'w-full';
  // The headline and each content have a boundary of their own, so one that waits or fails leaves
  // the others standing. The boundary lies inside `InsightPanel`, so the title and header control
  // stay in place meanwhile. `alerts` share the headline's boundary and are not shown when the
  // money is withheld.
  return (
    <View className="gap-3 pb-4">
      {isWithoutMoney ? (
        <View className="px-edge">
          <MissingRights name="المبالغ" rights={missingForSums} />
        </View>
      ) : (
        <ThemedSuspenseAndErrorBoundary variant="compact" subject={key}>
          <View className="px-edge">
            <HeadlineFigures />
          </View>
          {alerts}
        </ThemedSuspenseAndErrorBoundary>
      )}
      <View className="flex-row flex-wrap px-1 md:px-4">
        {items.map(({ component: Content, ...panel }) => (
          <View key={panel.title} className={mergeClasses('p-2', width)}>
            <InsightPanel {...panel}>
              <ThemedSuspenseAndErrorBoundary variant="compact" subject={key}>
                <Content />
              </ThemedSuspenseAndErrorBoundary>
            </InsightPanel>
          </View>
        ))}
      </View>
    </View>
  );
}
