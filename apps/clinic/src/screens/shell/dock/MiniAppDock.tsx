import { useValue } from '@legendapp/state/react';
import { type ReactNode, Suspense, useEffect } from 'react';
import { View } from 'react-native';
import { lazyPart } from '#/components/lazyPart';
import { useCanHostMiniAppSidebar } from '#/components/miniApps/miniAppHeader';
import {
  MINI_APP_RAIL_WIDTH,
  miniAppSidebarLayout$,
  resolveActiveMiniApp,
  resolveMiniAppWidth,
} from '#/components/miniApps/miniAppSidebar';
import { isAiChatEnabled$, resolveAiChatEnabled } from '#/library/flags/featureFlags';
import { useCanAny } from '#/library/permissions/useCan';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { clearWorkspaceFocus } from '#/records/treatments/workspace/calendarWorkspace';
import { CALENDAR_SCREEN_ABILITIES } from '#/screens/calendar/calendarAbilities';
import { chooseMiniApps, type MiniAppKey } from './chooseMiniApps';
import { useActiveTab } from './useActiveTab';

/** Loaded lazily: most tabs have no mini apps, and phones never do. */
const DockedMiniApps = lazyPart(() => import('./DockedMiniApps'));

/** The tabs, and in wide windows the mini apps beside them. */
export function MiniAppDock({ children }: { children: ReactNode }) {
  const { organizationId } = useNullableOrganization();
  const keys = chooseMiniApps({
    activeTab: useActiveTab(),
    seesCalendar: useCanAny(CALENDAR_SCREEN_ABILITIES).ok,
    hasAiChat: resolveAiChatEnabled(useValue(isAiChatEnabled$)),
  });
  const hasRoom = useCanHostMiniAppSidebar();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the focused patient belongs to the former clinic
  useEffect(() => clearWorkspaceFocus, [organizationId]);
  return (
    <View className="flex-1 flex-row">
      <View className="min-w-0 flex-1">{children}</View>
      {hasRoom && keys.length > 0 && (
        <Suspense fallback={<DockPlace keys={keys} />}>
          <DockedMiniApps keys={keys} />
        </Suspense>
      )}
    </View>
  );
}

/**
 * A placeholder with the final width of the mini apps while they load: the calendar's number of days depends on the
 * room that is left.
 */
function DockPlace({ keys }: { keys: readonly MiniAppKey[] }) {
  const { open, activeKey, widths, width } = useValue(miniAppSidebarLayout$);
  const app =
    open &&
    resolveActiveMiniApp(
      keys.map((key) => ({ key })),
      activeKey,
    );
  const panelWidth = app ? resolveMiniAppWidth({}, widths[app.key], width) : 0;
  return <View style={{ width: panelWidth + MINI_APP_RAIL_WIDTH }} />;
}
