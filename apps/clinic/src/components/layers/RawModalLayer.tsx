import { type ReactNode, useRef } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';
import { usePanelFocus } from './usePanelFocus';

const widths = {
  xs: 'w-[60%] max-w-[360px]',
  sm: 'w-[70%] max-w-[420px]',
  md: 'w-[80%] max-w-[510px]',
  lg: 'w-[90%] max-w-[640px]',
  xl: 'w-[95%] max-w-[860px]',
  '2xl': 'w-[95%] max-w-[1200px]',
  full: 'w-full',
};

type Props = {
  title: string;
  onClose?: () => void;
  size?: keyof typeof widths;
  /** Fills the screen without a frame. The children stay mounted when this changes. */
  isPage?: boolean;
  className?: string;
  /** For what lies below the panel: the dimmed screen, and its place among other layers. */
  layerClassName?: string;
  children?: ReactNode;
};

/** A panel over a dimmed screen, within the screen itself: for whole areas with routes of their own. */
export function RawModalLayer({
  title,
  onClose,
  size = 'md',
  isPage = false,
  className,
  layerClassName,
  children,
}: Props) {
  const panel = useRef<View>(null);
  usePanelFocus(panel, !isPage);
  return (
    <View
      className={
        isPage
          ? 'flex-1'
          : mergeClasses('absolute inset-0 z-[100] items-center justify-center web:fixed', layerClassName)
      }
    >
      {!isPage && <Pressable aria-hidden tabIndex={-1} className="absolute inset-0 bg-scrim" onPress={onClose} />}
      <View
        ref={panel}
        role={isPage ? undefined : 'dialog'}
        tabIndex={isPage ? undefined : -1}
        aria-label={isPage ? undefined : title}
        className={
          isPage
            ? 'flex-1'
            : mergeClasses(
                'max-h-full overflow-hidden rounded-lg border border-outline-100 bg-background-0 p-6 shadow-lg outline-0',
                widths[size],
                className,
              )
        }
      >
        {!isPage && (
          <View className="sr-only mb-4 flex-row items-center justify-between">
            <Text role="heading" className="text-typography-950 text-xl">
              {title}
            </Text>
            {onClose && (
              <Pressable role="button" aria-label="إغلاق" tabIndex={-1} testID="modal-close-button" onPress={onClose}>
                <Text>إغلاق</Text>
              </Pressable>
            )}
          </View>
        )}
        <View className="flex w-full min-w-[300px] shrink grow flex-col">{children}</View>
      </View>
    </View>
  );
}
