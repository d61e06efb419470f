import { memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { followScrolling } from '../scrolling/followScrolling';
import { useIsTouch } from '../viewport';
import type { TabPagesProps } from './TabPages';

/** The current page with its fraction. In right-to-left rows, `scrollLeft` is negative. */
const placeOf = ({ scrollLeft, clientWidth }: HTMLElement) => Math.abs(scrollLeft) / clientWidth;

/**
 * The pages of the tabs, side by side. Unless `isPrepared` or `isFitted` asks for more, only the current one and the
 * one that is being swiped in are rendered.
 */
export function TabPages({
  keys,
  index,
  onTurn,
  isLocked,
  position,
  isQuick,
  isPrepared,
  isFitted = false,
  children,
}: TabPagesProps) {
  const isTouch = useIsTouch();
  const row = useRef<View>(null);
  const [arriving, setArriving] = useState<number>();
  /** The width of the row at its last layout. */
  const laidOutWidth = useRef(0);
  const latest = useRef({ index, onTurn, isQuick });
  latest.current = { index, onTurn, isQuick };
  /** The pages still move after a swipe. */
  const isSliding = useRef(false);
  /** Another page was chosen during that, while browsers go on moving to the former one. */
  const isOverruled = useRef(false);
  /** The page to which the user has swiped. */
  const turned = useRef<number>(undefined);

  useLayoutEffect(() => {
    const element = row.current as unknown as HTMLElement;
    const isChosen = index !== turned.current;
    turned.current = undefined;
    if (isChosen && Math.round(placeOf(element)) !== index) {
      // Not `scrollIntoView`, which would also scroll the ancestors.
      element.scrollLeft = -index * element.clientWidth;
      isOverruled.current = isSliding.current;
    }
    setArriving(undefined);
  }, [index]);

  useLayoutEffect(() => {
    const element = row.current as unknown as HTMLElement;
    const turn = (place: number) => {
      turned.current = place;
      latest.current.onTurn(place);
    };
    const goBack = () => {
      if (placeOf(element) !== latest.current.index) element.scrollLeft = -latest.current.index * element.clientWidth;
    };
    return followScrolling(element, {
      onScroll: (isPushed) => {
        isSliding.current = isPushed;
        if (isOverruled.current) return goBack();
        // While a phone is being rotated, the former scroll position is that of another page.
        if (!isPushed || element.clientWidth !== laidOutWidth.current) return;
        const place = placeOf(element);
        position?.set(place);
        const { index: shown, isQuick: isTurnedAtOnce } = latest.current;
        if (isTurnedAtOnce && Math.round(place) !== shown) turn(Math.round(place));
        else if (place !== shown) setArriving(place > shown ? shown + 1 : shown - 1);
      },
      onRest: () => {
        isSliding.current = false;
        if (isOverruled.current) {
          isOverruled.current = false;
          return goBack();
        }
        const place = Math.round(placeOf(element));
        if (place === latest.current.index) setArriving(undefined);
        else turn(place);
      },
    });
  }, [position]);

  /** With another width, the former scroll position may be that of another page. */
  const keepPage = () => {
    const element = row.current as unknown as HTMLElement;
    laidOutWidth.current = element.clientWidth;
    // `onLayout` comes late, so that another page may be open by now.
    element.scrollLeft = -latest.current.index * element.clientWidth;
  };

  // The pages may have no focusable content, and browsers' own arrow keys would scroll without calling `onTurn`.
  const keyboard = isFitted && {
    tabIndex: 0 as const,
    onKeyDown: (press: KeyboardEvent) => {
      const step = { ArrowLeft: 1, ArrowRight: -1 }[press.key];
      if (!step || press.target !== press.currentTarget) return;
      press.preventDefault();
      if (keys[index + step] !== undefined) onTurn(index + step);
    },
  };

  return (
    <View
      ref={row}
      onLayout={keepPage}
      {...keyboard}
      className={mergeClasses(
        'snap-x snap-mandatory flex-row [scrollbar-width:none]',
        !isFitted && 'flex-1',
        isTouch && !isLocked ? 'overflow-x-auto overflow-y-hidden' : 'overflow-hidden',
      )}
    >
      {keys.map((key, place) => (
        <Place key={key} isFitted={isFitted} isHidden={isFitted && place !== index}>
          {(isFitted || place === index || place === arriving || isPrepared?.(place)) && children(place)}
        </Place>
      ))}
    </View>
  );
}

type PlaceProps = { isFitted: boolean; isHidden: boolean; children: ReactNode };

/** Memoized, since there may be hundreds, most of them empty. */
const Place = memo(({ isFitted, isHidden, children }: PlaceProps) => (
  <View
    aria-hidden={isHidden || undefined}
    className={mergeClasses(
      'w-full shrink-0 snap-start snap-always',
      // Without `contain`, Firefox scrolls back to the current page when the next one is rendered during a swipe.
      !isFitted && 'h-full [contain:strict]',
    )}
  >
    {children}
  </View>
));
