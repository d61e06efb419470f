import { Tabs } from 'expo-router/js-tabs';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { NoClinicState } from '../invites/NoClinicState';
import { MiniAppDock } from './dock/MiniAppDock';
import { useTabBarMode } from './tabBar/useTabBarMode';

/** The clinic's tabs. Their bar is drawn by the frame around them. */
export function TabsLayout() {
  const { placement } = useTabBarMode();
  const { organizationId } = useNullableOrganization();
  if (!organizationId) return <NoClinicState />;
  return (
    <MiniAppDock>
      <Tabs
        tabBar={() => null}
        backBehavior="initialRoute"
        screenOptions={{ headerShown: false, tabBarPosition: placement === 'side' ? 'left' : 'bottom' }}
      />
    </MiniAppDock>
  );
}
