import { useValue } from '@legendapp/state/react';
import { Tabs } from 'expo-router/js-tabs';
import { Suspense } from 'react';
import { lazyPart } from '#/components/lazyPart';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useCanAny } from '#/library/permissions/useCan';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { CALENDAR_SCREEN_ABILITIES } from '../calendar/calendarAbilities';
import { NoClinicState } from '../onboarding/invites/NoClinicState';
import { isLedgerAimed$ } from '../transactions/isLedgerAimed';
import { BannedClinicState } from './BannedClinicState';
import { MiniAppDock } from './dock/MiniAppDock';
import { useIsHomeOffered } from './tabBar/useIsHomeOffered';
import { startOf, useOpenTabs } from './tabBar/useOpenTabs';

const CalendarReader = lazyPart(() => import('../calendar/CalendarReader'));
const HomeReader = lazyPart(() => import('../home/HomeReader'));
const LedgerReader = lazyPart(() => import('../transactions/LedgerReader'));

const AimedLedger = () => useValue(isLedgerAimed$) && <LedgerReader />;

/** The clinic's tabs. Their bar is drawn by the frame around them. */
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
      {/* Its own bar stands at one place for good: the screens would be put in anew behind it, at their tops. */}
      <Tabs
        tabBar={() => null}
        // Else it would be the one that is named below.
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
