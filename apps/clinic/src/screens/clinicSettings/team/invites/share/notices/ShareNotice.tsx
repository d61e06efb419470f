import { type ReactNode, type Ref, useEffect } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import type { IconComponent } from '#/components/Icon';
import type { FocusRef } from '#/components/layers/Modal.types';
import { LayerFooter, ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

type NoticeButton = { label: string; icon?: ReactNode; onPress: () => void; isLoading?: boolean; testID: string };

type Props = {
  icon: IconComponent;
  title: string;
  subtitle: string;
  /** Shown below the subtitle. */
  children?: ReactNode;
  primary: NoticeButton;
  secondary?: NoticeButton;
  initialFocusRef: FocusRef;
  testID: string;
  /** For the element with title and subtitle. */
  stateTestID?: string;
};

/** Shown in the sheet if an invitation can't be shared: the reason, and what to do about it. */
export function ShareNotice({
  icon,
  title,
  subtitle,
  children,
  primary,
  secondary,
  initialFocusRef,
  testID,
  stateTestID,
}: Props) {
  useEffect(() => {
    // The sheet may have opened, and placed the focus, before this notice was rendered.
    initialFocusRef.current?.focus();
  }, [initialFocusRef]);
  return (
    <View testID={testID} className="min-h-0 w-full shrink">
      <ResponsiveLayerScrollView contentContainerClassName="gap-2 px-4 pt-1 pb-6">
        <NonIdealState
          variant="compact"
          icon={stateIcon(icon)}
          title={title}
          subtitle={subtitle}
          testID={stateTestID}
          className="-mb-4"
        />
        {children}
      </ResponsiveLayerScrollView>
      <LayerFooter>
        {secondary && (
          <Button variant="outline" action="secondary" onPress={secondary.onPress} testID={secondary.testID}>
            <ButtonText>{secondary.label}</ButtonText>
          </Button>
        )}
        <View className="flex-1" />
        <Button
          ref={initialFocusRef as Ref<View>}
          className="min-w-28"
          onPress={primary.onPress}
          isLoading={primary.isLoading}
          testID={primary.testID}
        >
          {primary.icon}
          <ButtonText>{primary.label}</ButtonText>
        </Button>
      </LayerFooter>
    </View>
  );
}
