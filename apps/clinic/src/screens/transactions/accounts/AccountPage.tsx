import type { Ability } from '@quorvelane/domain/permissions';
import HandCoins from 'lucide-react-native/icons/hand-coins';
import { type ComponentProps, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import { TwoPanelLayoutHeader } from '#/components/panels/TwoPanelLayoutHeader';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { SwipeableTabContent } from '#/components/tabs/SwipeableTabContent';
import { useIsAtLeast, useIsTouch } from '#/components/viewport';
import { useCan } from '#/library/permissions/useCan';
import { AccountHeaderProvider } from './accountHeader';

const PAY_LABEL = 'تسديد دفعة';

/** As high as the balance, so that the rows below stay where they are when it has loaded. */
const balanceToCome = <View className="h-20" />;

type Payment = { ability: Ability; onPress: () => void };

type Props = Pick<ComponentProps<typeof SwipeableTabContent>, 'tabs' | 'entityId'> & {
  name: string;
  face: ReactNode;
  payment?: Payment;
  /** Renders the balance above a tab, by that tab's filters. */
  renderBalance: (tab: string) => ReactNode;
};

/** What the clinic owes somebody, and what it has paid. */
export function AccountPage({ name, face, payment, renderBalance, ...tabs }: Props) {
  const isTouch = useIsTouch();
  const [tabControls, setTabControls] = useState<ReactNode>();
  const hasRoom = useIsAtLeast('xl');
  return (
    <AccountHeaderProvider value={hasRoom ? setTabControls : null}>
      <TwoPanelLayoutHeader
        title={name}
        face={face}
        back={{ href: '/transactions' }}
        headerRight={() => (
          <View className="flex-row items-center gap-2">
            {hasRoom && tabControls}
            {payment && !isTouch && (
              <ProtectedButton size="sm" testID="pay-account" {...payment}>
                <ButtonIcon as={HandCoins} />
                <ButtonText>{PAY_LABEL}</ButtonText>
              </ProtectedButton>
            )}
          </View>
        )}
      />
      <SwipeableTabContent
        {...tabs}
        testIdPrefix="account-tab-"
        isBelowTabBar
        renderCollapsibleHeader={(tab) => (
          <ThemedSuspenseAndErrorBoundary variant="compact" direction="horizontal" fallbackLoading={balanceToCome}>
            {renderBalance(tab)}
          </ThemedSuspenseAndErrorBoundary>
        )}
      />
      {payment && isTouch && <PayFab {...payment} />}
    </AccountHeaderProvider>
  );
}

/** Members who may not pay get no floating button: it would have no room to say why. */
const PayFab = ({ ability, onPress }: Payment) =>
  useCan(ability).ok && (
    <BottomSheetFab icon={HandCoins} label={PAY_LABEL} placement="bottom left" testID="pay-account" onPress={onPress} />
  );
