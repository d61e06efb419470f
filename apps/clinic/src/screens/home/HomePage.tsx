import { Redirect } from 'expo-router';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { useCan } from '#/library/permissions/useCan';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useReadsAllMoney } from '#/records/money/useReadsAllMoney';
import { TASKS_VIEW_ANY_ABILITY } from '#/records/tasks/tasksPermissions';
import { mergeClasses } from '#/utils/mergeClasses';
import { TodaysAppointments } from './appointments/TodaysAppointments';
import { DuePayments } from './due/DuePayments';
import { SEE_APPOINTMENTS, SEE_PAYMENTS } from './homeAbilities';
import { MoneyByDay } from './money/MoneyByDay';
import { Tasks } from './tasks/Tasks';

/**
 * The place of a panel. Wide screens have all panels in one row, whose lists get shorter before the page has to scroll.
 * Others have two columns or one, with an odd last panel over the whole width.
 */
const Cell = ({ className, children }: { className?: string; children: ReactNode }) => (
  <View className={mergeClasses('shrink grow basis-full sm:basis-80 lg:basis-0', className)}>
    <ThemedSuspenseAndErrorBoundary variant="compact">{children}</ThemedSuspenseAndErrorBoundary>
  </View>
);

/** In two columns, both panels of a row have the same height. */
const PAIRED = 'sm:h-[550px] lg:h-auto';

/** The clinic's day in panels: those that the viewer may see. */
export function HomePage() {
  const { organizationId } = useNullableOrganization();
  const seesAppointments = useCan(SEE_APPOINTMENTS).ok;
  const seesTasks = useCan(TASKS_VIEW_ANY_ABILITY).ok;
  const seesPayments = useCan(SEE_PAYMENTS).ok;
  const seesMoney = useReadsAllMoney();
  if (!seesAppointments && !seesTasks && !seesPayments && !seesMoney) return <Redirect href="/" />;
  return (
    // The key drops what was begun in another clinic: a half-typed task, or an open appointment.
    <ScrollView
      key={organizationId}
      className="flex-1"
      contentContainerClassName="grow gap-4 px-3 pb-4 md:px-6 md:pb-6"
    >
      <View
        className={mergeClasses(
          'flex-row flex-wrap gap-4 lg:min-h-96 lg:grow lg:basis-0 lg:flex-nowrap',
          // Without the chart below, the panels fill the page.
          seesMoney && 'lg:max-h-[550px]',
        )}
      >
        {seesAppointments && (
          <Cell className={PAIRED}>
            <TodaysAppointments />
          </Cell>
        )}
        {seesTasks && (
          <Cell className={PAIRED}>
            <Tasks />
          </Cell>
        )}
        {seesPayments && (
          <Cell className="lg:max-h-[550px]">
            <DuePayments />
          </Cell>
        )}
      </View>
      {seesMoney && (
        <ThemedSuspenseAndErrorBoundary variant="compact">
          <MoneyByDay />
        </ThemedSuspenseAndErrorBoundary>
      )}
    </ScrollView>
  );
}
