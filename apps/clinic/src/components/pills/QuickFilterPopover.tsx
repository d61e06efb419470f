import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '../boundaries/ThemedSuspenseAndErrorBoundary';
import { ResponsiveLayer, type ResponsiveLayerProps } from '../layers/ResponsiveLayer';
import { useHoverOpen } from '../layers/useHoverOpen';
import { Spinner } from '../Spinner';
import { ClearFilterButton } from './ClearFilterButton';
import { QuickFilterTrigger } from './QuickFilterTrigger';

type TriggerLook = Pick<
  ComponentProps<typeof QuickFilterTrigger>,
  'icon' | 'text' | 'label' | 'isSensitive' | 'isActive' | 'isDisabled' | 'size' | 'testID'
>;

type Props = TriggerLook &
  Pick<ResponsiveLayerProps, 'footer' | 'onClose'> & {
    title: string;
    layerSize?: ResponsiveLayerProps['size'];
    openOnHover?: boolean;
    /** Clears the choice; not needed with a `footer` that does. */
    onClear?: () => void;
    /** May be a `lazyPart`, since no list needs it at first. */
    children: ReactNode;
  };

/** A pill that opens a sheet on touch screens, and a panel below it with a mouse. The content scrolls by itself. */
export function QuickFilterPopover({
  title,
  layerSize = 'xs',
  openOnHover = false,
  onClose,
  onClear,
  footer,
  children,
  ...pill
}: Props) {
  const hover = useHoverOpen({ isEnabled: openOnHover, isDisabled: pill.isDisabled });
  const close = () => {
    hover?.openState.onClose();
    onClose?.();
  };
  const layer = (
    <ResponsiveLayer
      {...hover?.openState}
      onClose={close}
      isModal={!hover}
      isAnchored
      placement="bottom right"
      title={title}
      size={layerSize}
      useScrollView={false}
      testID={pill.testID && `${pill.testID}-layer`}
      footer={footer ?? (onClear && <ClearFilterButton isDisabled={!pill.isActive} onPress={onClear} />)}
      trigger={(trigger) => <QuickFilterTrigger {...pill} {...trigger} />}
    >
      <ThemedSuspenseAndErrorBoundary variant="compact" fallbackLoading={<Spinner />}>
        {children}
      </ThemedSuspenseAndErrorBoundary>
    </ResponsiveLayer>
  );
  return hover ? <View {...hover.hoverProps}>{layer}</View> : layer;
}
