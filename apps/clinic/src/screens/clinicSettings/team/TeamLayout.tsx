import { usePathname } from 'expo-router';
import UserPlus from 'lucide-react-native/icons/user-plus';
import { type ReactNode, Suspense, useLayoutEffect } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '../../../components/Button';
import { FabProvider } from '../../../components/floating/FabProvider';
import { FabSlot } from '../../../components/floating/FabSlot';
import { BottomSheetFab } from '../../../components/floating/MultipleFab';
import { useLazyLayer } from '../../../components/layers/useLazyLayer';
import { lazyPart } from '../../../components/lazyPart';
import { glideTo, useMovingNumber } from '../../../components/moving/movingNumber';
import { ProtectedButton } from '../../../components/permissions/ProtectedButton';
import { SettingsPage } from '../../../components/SettingsPage';
import { TabsBar } from '../../../components/tabs/TabsBar';
import { useIsTouch } from '../../../components/viewport';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { useTeamReader } from '../../../records/team/useTeamReader';
import { useInviteReader } from './invites/useInviteReader';

const CreateInviteWizard = lazyPart(async () => ({
  default: (await import('./invites/wizard/CreateInviteWizard')).CreateInviteWizard,
}));

const TABS = [
  { key: 'members', label: 'الأعضاء', href: '/settings/team/members' },
  { key: 'invites', label: 'الدعوات', href: '/settings/team/invites' },
] as const;

const ADD = 'إضافة مستخدم';
const addProps = { ability: { on: 'team_members', action: 'add' }, testID: 'add-member' };

/** The frame around the clinic's members and those who are invited: each has a tab, and both the way to invite more. */
export function TeamLayout({ children }: { children: ReactNode }) {
  const { organizationId } = useNullableOrganization();
  const isTouch = useIsTouch();
  const wizard = useLazyLayer();
  const read = { members: useTeamReader(), invites: useInviteReader(organizationId) };
  const shown = usePathname().includes('invites') ? 1 : 0;
  const position = useMovingNumber(shown);
  useLayoutEffect(() => glideTo(position, shown), [position, shown]);
  if (!organizationId) return null;
  return (
    <FabProvider>
      <SettingsPage
        title="الفريق الطبي"
        useScrollView={false}
        headerRight={() =>
          !isTouch && (
            <ProtectedButton {...addProps} size="sm" onPress={wizard.open}>
              <ButtonIcon as={UserPlus} />
              <ButtonText>{ADD}</ButtonText>
            </ProtectedButton>
          )
        }
      >
        <TabsBar
          tabs={TABS.map((tab) => ({ ...tab, onPressIn: read[tab.key] }))}
          activeKey={TABS[shown].key}
          position={position}
          testIdPrefix="team-tab-"
        />
        <View className="min-h-0 flex-1">{children}</View>
        {isTouch && (
          <ProtectedButton
            {...addProps}
            as={BottomSheetFab}
            effect="deny"
            icon={UserPlus}
            label={ADD}
            placement="bottom left"
            onPress={wizard.open}
          />
        )}
        <FabSlot />
      </SettingsPage>
      {wizard.isWanted && (
        <Suspense fallback={null}>
          <CreateInviteWizard isOpen={wizard.isOpen} onOpen={wizard.open} onClose={wizard.close} />
        </Suspense>
      )}
    </FabProvider>
  );
}
