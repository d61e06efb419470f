import { useValue } from '@legendapp/state/react';
import { Tabs } from 'expo-router/js-tabs';
import { Suspense } from 'react';
import { lazyPage } from '#/components/boundaries/lazyPage';
import { lazyPart } from '#/components/lazyPart';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useCanAny } from '#/library/permissions/useCan';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { CALENDAR_SCREEN_ABILITIES } from '../calendar/calendarAbilities';
import { isLedgerAimed$ } from '../transactions/isLedgerAimed';
import { MiniAppDock } from './dock/MiniAppDock';
import { useIsHomeOffered } from './tabBar/useIsHomeOffered';
import { startOf, useOpenTabs } from './tabBar/useOpenTabs';

const NoClinicState = lazyPage(async () => ({
  default: (await import('../onboarding/invites/NoClinicState')).NoClinicState,
}));
const BannedClinicState = lazyPage(async () => ({ default: (await import('./BannedClinicState')).BannedClinicState }));
const CalendarReader = lazyPart(() => import('../calendar/CalendarReader'));
const HomeReader = lazyPart(() => import('../home/HomeReader'));
const LedgerReader = lazyPart(() => import('../transactions/LedgerReader'));

const AimedLedger = () => useValue(isLedgerAimed$) && <LedgerReader />;

/** The clinic's tabs, without their bar, which the frame around them renders. */
export function TabsLayout() {
  const { organizationId, allOrganizations } = useNullableOrganization();
  const isAtRest = useIsAtRest();
  const { ok: seesCalendar } = useCanAny(CALENDAR_SCREEN_ABILITIES);
  const isHomeOffered = useIsHomeOffered();
  const start = startOf(useOpenTabs());
  const clinic = allOrganizations.find(({ id }) => id === organizationId);
  if (!organizationId) return <NoClinicState />;
  if (clinic?.isBanned) return <BannedClinicState clinic={clinic} />;
  return (
    <MiniAppDock>
      {/* Without the navigator's own bar: moving that would remount the screens, and lose their scroll positions. */}
      <Tabs
        tabBar={() => null}
        // Without it, the first tab would be the `anchor` of the route.
        initialRouteName={start}
        backBehavior="initialRoute"
        screenOptions={{ headerShown: false }}
      />
      {isAtRest && seesCalendar && (
        <Suspense>
          <CalendarReader key={organizationId} />
        </Suspense>
      )}
      {isAtRest && isHomeOffered && (
        <Suspense>
          <HomeReader key={organizationId} />
        </Suspense>
      )}
      <Suspense>
        <AimedLedger />
      </Suspense>
    </MiniAppDock>
  );
}
