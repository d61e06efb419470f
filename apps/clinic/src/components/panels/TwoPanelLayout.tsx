import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { useDevicePosture } from '#/library/posture/devicePosture';
import { mergeClasses } from '#/utils/mergeClasses';
import { useIsAtLeast, useIsMobile } from '../viewport';
import { useTwoPanelLayoutSlots } from './TwoPanelProvider';

type Props = {
  side: ReactNode;
  main: ReactNode;
  sideClassName?: string;
  mainClassName?: string;
  className?: string;
};

/** A list beside the record that was chosen in it; on a phone, one of the two. */
export function TwoPanelLayout({
  side,
  main,
  sideClassName = 'bg-background-0 shadow border border-transparent',
  mainClassName = 'bg-background-50',
  className,
}: Props) {
  const [first, second] = useTwoPanelLayoutSlots();
  const isMobile = useIsMobile();
  const isWide = useIsAtLeast('xl');
  const { segments } = useDevicePosture();
  const outer = useRef<View>(null);
  const [{ width, left }, setPlace] = useState({ width: Number.POSITIVE_INFINITY, left: 0 });

  const hasSide = first === 'side';
  // On a foldable device, each panel has one side of the hinge.
  const isSplit = hasSide && second !== undefined && segments === 2;
  const isStacked = isMobile && !isSplit;
  const half = Number.isFinite(width) ? width / 2 : undefined;

  const measure = () =>
    outer.current?.measureInWindow((x, _y, measured) =>
      setPlace((known) => (known.width === measured && known.left === x ? known : { width: measured, left: x })),
    );

  return (
    <View ref={outer} onLayout={measure} className={mergeClasses('flex h-full w-full flex-1', className)}>
      <View className={mergeClasses('flex-1', isStacked ? 'flex-col' : 'flex-row')}>
        {hasSide && (
          <View
            className={mergeClasses(
              'narrow-edge h-full',
              isStacked ? 'w-full' : 'z-[1]',
              // Narrower on tablets, where the record needs the room.
              !(isStacked || isSplit) &&
                `shrink-0 grow-0 ${isWide ? 'min-w-96 max-w-96' : 'min-w-[280px] max-w-[280px]'}`,
              sideClassName,
              // Where the list fills the page, a border would put it out of line with other pages.
              isStacked && 'border-0',
            )}
            style={isSplit && half !== undefined ? { maxWidth: half - left / 2 } : undefined}
          >
            {side}
          </View>
        )}
        <View
          className={mergeClasses(
            'h-full shrink',
            isStacked && 'absolute inset-0',
            !isStacked && 'grow',
            // Stays mounted, to keep its state while the list is shown.
            isMobile && hasSide && !second && 'hidden',
            mainClassName,
          )}
          style={isSplit ? { minWidth: half } : undefined}
        >
          {main}
        </View>
      </View>
    </View>
  );
}
