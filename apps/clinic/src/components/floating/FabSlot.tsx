/*
 * Draws the registered buttons as one group and tells others how much room it takes. The layout's
 * height goes up into the provider and comes back as `totalHeight`; with the offset added, it is
 * published in `fabHeight$` for a group at the lower edge.
 */
import { useContext, useEffect } from 'react';
import { I18nManager, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { useIsLow } from '../viewport';
import { Fab, type FabPlacement } from './Fab';
import { FabContext, fabSlotKeys } from './FabProvider';
import { fabHeight$ } from './fabHeight';

/**
 * At the bottom the column is reversed, because the primary button comes first in the list and has
 * to end up lowest.
 */
const places: Record<FabPlacement, string> = {
  'bottom right': 'bottom-4 right-4 flex-col-reverse items-end',
  'bottom left': 'bottom-4 left-4 flex-col-reverse items-end',
  'top right': 'top-4 right-4 flex-col items-end',
  'top left': 'top-4 left-4 flex-col items-end',
  'top center': 'top-4 self-center flex-col items-end',
  'bottom center': 'bottom-4 self-center flex-col-reverse items-end',
};

/** A phone that is set right to left swaps left and right by itself: swapped twice, the names mean what they say. */
const physical = (placement: FabPlacement): FabPlacement => {
  // A centred placement passes through the swap unchanged, since it holds neither word to replace.
  if (!I18nManager.isRTL || !I18nManager.doLeftAndRightSwapInRTL) return placement;
  return (
    placement.includes('right') ? placement.replace('right', 'left') : placement.replace('left', 'right')
  ) as FabPlacement;
};

/** Draws the floating buttons of the screen in front, the primary one nearest the edge. */
export function FabSlot() {
  const { fabs, offset, totalHeight, setSlotHeight } = useContext(FabContext);
  const isLow = useIsLow();
  const shown = fabSlotKeys.flatMap((slot) => (fabs[slot] ? [{ slot, fab: fabs[slot] }] : []));
  const placement = shown.find(({ fab }) => fab.placement)?.fab.placement ?? 'bottom right';
  // `totalHeight` keeps its last measure after the buttons are gone, so their number is checked
  // too. A height of 56 with an offset of 16 gives 72; a group at the top gives 0.
  const height = shown.length > 0 && placement.startsWith('bottom') ? totalHeight + offset : 0;
  // Nothing needs writing for 0: the clean-up of the former height has already put it there.
  useEffect(() => {
    if (height === 0) return;
    fabHeight$.set(height);
    return () => fabHeight$.set(0);
  }, [height]);
  // Stands after the hooks, which React needs to run in the same order at each render.
  if (shown.length === 0) return null;
  return (
    <View
      testID="fab-slot"
      pointerEvents="box-none"
      onLayout={({ nativeEvent }) => setSlotHeight(nativeEvent.layout.height)}
      className={mergeClasses(
        'absolute z-20 gap-2',
        places[physical(placement)],
        isLow && `${placement.includes('left') ? 'flex-row-reverse' : 'flex-row'} items-center`,
      )}
      style={placement.startsWith('top') ? { marginTop: offset } : { marginBottom: offset }}
    >
      {shown.map(({ slot, fab: { screenKey: _, ...fab } }) => (
        <Fab key={slot} {...fab} />
      ))}
    </View>
  );
}
