import { Redirect } from 'expo-router';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '../../components/boundaries/ThemedSuspenseAndErrorBoundary';
import { useCan } from '../../library/permissions/useCan';
import { TodaysAppointments } from './appointments/TodaysAppointments';
import { DuePayments } from './due/DuePayments';
import { SEE_APPOINTMENTS, SEE_PAYMENTS } from './homeAbilities';

/** Side by side where there is room; else below each other. */
const Cell = ({ children }: { children: ReactNode }) => (
  <View className="min-w-72 flex-1 basis-72 lg:max-h-[560px] lg:min-h-96">
    <ThemedSuspenseAndErrorBoundary variant="compact">{children}</ThemedSuspenseAndErrorBoundary>
  </View>
);

/** The clinic's day in panels: those that the viewer may see. */
export function HomePage() {
  const seesAppointments = useCan(SEE_APPOINTMENTS).ok;
  const seesPayments = useCan(SEE_PAYMENTS).ok;
  if (!seesAppointments && !seesPayments) return <Redirect href="/patients" />;
  return (
    <ScrollView className="flex-1" contentContainerClassName="grow gap-4 px-3 pb-4 md:px-6">
      <View className="grow flex-row flex-wrap gap-4">
        {seesAppointments && (
          <Cell>
            <TodaysAppointments />
          </Cell>
        )}
        {seesPayments && (
          <Cell>
            <DuePayments />
          </Cell>
        )}
      </View>
    </ScrollView>
  );
}
