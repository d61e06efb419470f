import { type ComponentProps, type ReactNode, Suspense } from 'react';
import { View } from 'react-native';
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
    /** Lets go of all that is chosen; not needed with a `footer` that does. */
    onClear?: () => void;
    /** Read when it is first wanted: nothing here is needed to draw a list. */
    children: ReactNode;
  };

/** A pill with what it opens: a sheet for fingers, a panel below it for a mouse. The content scrolls by itself. */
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
      <Suspense fallback={<Spinner />}>{children}</Suspense>
    </ResponsiveLayer>
  );
  return hover ? <View {...hover.hoverProps}>{layer}</View> : layer;
}
