/*
 * Builds the frame around `Calendar`: the check of abilities, the provider and slot of the
 * floating button, a heading for screen readers, and a boundary for loading and errors. The
 * boundary encloses only the calendar, so the heading and the slot stay in place if it suspends or
 * fails. In a cramped window the calendar gets a fixed height of 480 pixels and the outer view
 * scrolls.
 */
import { useIsFocused } from 'expo-router';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { MiniAppHostAvailableProvider } from '#/components/miniApps/miniAppHeader';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { Text } from '#/components/Text';
import { useIsLow, useIsMobile, useIsTouch } from '#/components/viewport';
import { useDocumentTitle } from '#/device/documentTitle';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { mergeClasses } from '#/utils/mergeClasses';
import { CALENDAR_SCREEN_ABILITIES } from './calendarAbilities';
import { Calendar } from './screen/Calendar';

const TITLE = 'المواعيد';

/** The clinic's calendar: appointments, tasks and absences. */
export function CalendarScreen() {
  const { organizationId } = useNullableOrganization();
  // The title is given only while the screen is focused, and null otherwise.
  useDocumentTitle(useIsFocused() ? TITLE : null);
  // In a low window the header would leave no room for the hours, so the page is higher than the window, and scrolls.
  const isCramped = [useIsLow(), useIsMobile(), !useIsTouch()].every(Boolean);
  // Stands after the hooks, whose number must not vary between renders. The array above likewise
  // calls all three viewport hooks, where a chain of `&&` could skip some.
  if (!organizationId) return null;
  return (
    <ProtectedScreen ability={CALENDAR_SCREEN_ABILITIES}>
      <FabProvider>
        <View className={mergeClasses('flex-1 bg-background-0', isCramped && 'web:overflow-y-auto')}>
          <View className={isCramped ? 'h-[480px]' : 'flex-1'}>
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
        </View>
      </FabProvider>
    </ProtectedScreen>
  );
}
