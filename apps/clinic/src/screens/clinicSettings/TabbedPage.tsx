import type { Ability } from '@quorvelane/domain/permissions';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import type { IconComponent } from '#/components/Icon';
import type { DenialEffectSpec } from '#/components/permissions/denialEffects';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { SettingsPage } from '#/components/SettingsPage';
import { useIsTouch } from '#/components/viewport';

type Props = {
  title: string;
  /** The button that adds to the open list: in the header, or floating above the list on touch screens. */
  add: {
    label: string;
    icon: IconComponent;
    ability: Ability;
    onPress: () => void;
    testID: string;
    /** How the button in the header looks to members who may not add; `floatingEffect` is for the floating one. */
    effect?: DenialEffectSpec;
    floatingEffect: DenialEffectSpec;
  };
  /** Shown after the button in the header. */
  headerEnd?: ReactNode;
  tabs: ReactNode;
  children: ReactNode;
};

/** A page of the settings with several lists, each of which has a tab and an address. */
export function TabbedPage({ title, add, headerEnd, tabs, children }: Props) {
  const isTouch = useIsTouch();
  const { label, icon, effect, floatingEffect, ...button } = add;
  return (
    <FabProvider>
      <SettingsPage
        title={title}
        useScrollView={false}
        headerRight={() => (
          <View className="flex-row items-center gap-2">
            {!isTouch && (
              <ProtectedButton {...button} effect={effect} size="sm">
                <ButtonIcon as={icon} />
                <ButtonText>{label}</ButtonText>
              </ProtectedButton>
            )}
            {headerEnd}
          </View>
        )}
      >
        {tabs}
        <View className="min-h-0 flex-1">{children}</View>
        {isTouch && (
          <ProtectedButton
            {...button}
            as={BottomSheetFab}
            effect={floatingEffect}
            icon={icon}
            label={label}
            placement="bottom left"
          />
        )}
        <FabSlot />
      </SettingsPage>
    </FabProvider>
  );
}
