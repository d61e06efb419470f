import { useIsFocused } from 'expo-router';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { MiniAppHostAvailableProvider } from '#/components/miniApps/miniAppHeader';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { Text } from '#/components/Text';
import { useDocumentTitle } from '#/device/documentTitle';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { CALENDAR_SCREEN_ABILITIES } from './calendarAbilities';
import { Calendar } from './screen/Calendar';

const TITLE = 'المواعيد';

/** The clinic's calendar: who comes when, and what else there is to do. */
export function CalendarScreen() {
  const { organizationId } = useNullableOrganization();
  useDocumentTitle(useIsFocused() ? TITLE : null);
  if (!organizationId) return null;
  return (
    <ProtectedScreen ability={CALENDAR_SCREEN_ABILITIES}>
      <FabProvider>
        <View className="flex-1 bg-background-0">
          <Text role="heading" aria-level={1} className="sr-only">
            {TITLE}
          </Text>
          <ThemedSuspenseAndErrorBoundary>
            <MiniAppHostAvailableProvider>
              <Calendar />
            </MiniAppHostAvailableProvider>
          </ThemedSuspenseAndErrorBoundary>
          <FabSlot />
        </View>
      </FabProvider>
    </ProtectedScreen>
  );
}
