import { type FocusEvent, type KeyboardEvent, type MouseEvent, type SyntheticEvent, useRef } from 'react';
import { mergeClasses } from '#/utils/mergeClasses';
import type { ToothId } from '../toothIds';
import { type DrawingProps, FADED_SHARE, type ToothGroupProps } from './drawing.types';
import { toothAt } from './toothAt';
import { toothBeside } from './toothBeside';

// The browser's own SVG elements: those of react-native-svg take several times as long to render.
export const Path = 'path';
export const SvgText = 'text';

type PointerPosition = { clientX: number; clientY: number };

const pointIn = (svg: SVGSVGElement, { clientX, clientY }: PointerPosition) => {
  const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(svg.getScreenCTM()?.inverse());
  return [x, y] as const;
};

const toothOf = ({ target }: SyntheticEvent) =>
  (target as SVGElement).closest('g')?.dataset.tooth as ToothId | undefined;

/** Focuses the first element that one of the selectors finds. */
const focusFirst = (svg: SVGSVGElement, ...selectors: string[]) => {
  for (const selector of selectors) {
    const tooth = svg.querySelector<SVGElement>(selector);
    if (tooth) return tooth.focus();
  }
};

const leave = ({ currentTarget: svg, target }: FocusEvent<SVGSVGElement>) => {
  target.tabIndex = -1;
  svg.tabIndex = 0;
};

const FADED = `linear-gradient(transparent, #000 ${FADED_SHARE * 100}%, #000 ${100 - FADED_SHARE * 100}%, transparent)`;

export function Drawing({ viewBox, className, fadesOut, toothIds, onPress, children }: DrawingProps) {
  // The place of the touch itself: Chrome moves a touch's click to the element that it guesses, which isn't always the
  // nearest tooth.
  const touched = useRef<PointerPosition>(undefined);
  const choose = (event: SyntheticEvent, toothId: ToothId | undefined) => {
    event.preventDefault();
    event.stopPropagation();
    if (toothId) onPress?.(toothId);
  };
  const press = (event: MouseEvent<SVGSVGElement>) => {
    const place = touched.current ?? event;
    touched.current = undefined;
    // Clicks by screen readers have `detail` 0 and no coordinates: the target is the tooth.
    choose(event, event.detail ? toothAt(pointIn(event.currentTarget, place), toothIds) : toothOf(event));
  };
  const pressKey = (event: KeyboardEvent<SVGSVGElement>) => {
    const toothId = toothOf(event);
    if (event.key === ' ' || event.key === 'Enter') choose(event, toothId);
    const next = toothId && toothBeside(toothId, event.key, toothIds);
    if (!next) return;
    event.preventDefault();
    focusFirst(event.currentTarget, `[data-tooth="${next}"]`);
  };
  // Roving tabindex: the whole chart is one tab stop, and passes the focus on to a tooth. While a tooth has it, the
  // chart itself can't be focused, so that Shift+Tab leaves the chart.
  const reached = useRef<ToothId>(undefined);
  const enter = (event: FocusEvent<SVGSVGElement>) => {
    const { currentTarget: svg, target } = event;
    if (target === svg) {
      return focusFirst(svg, `[data-tooth="${reached.current}"]`, '[aria-checked="true"]', '[data-tooth]');
    }
    reached.current = toothOf(event);
    target.tabIndex = 0;
    svg.tabIndex = -1;
  };
  return (
    <svg
      role={onPress ? 'group' : 'img'}
      aria-label="الأسنان"
      viewBox={viewBox}
      // `touch-manipulation`: tapping two teeth in quick succession must not zoom.
      className={mergeClasses('touch-manipulation select-none outline-0', className)}
      style={fadesOut ? { maskImage: FADED } : undefined}
      strokeLinecap="round"
      strokeLinejoin="round"
      onPointerDown={({ clientX, clientY }) => {
        touched.current = { clientX, clientY };
      }}
      onClick={onPress && press}
      onKeyDown={onPress && pressKey}
      {...(onPress && { tabIndex: 0, onFocus: enter, onBlur: leave })}
    >
      {children}
    </svg>
  );
}

// The focus is shown by a thicker outline of the tooth: a focus ring would be a rectangle, partly hidden by its
// neighbours.
const CONTROL = 'cursor-pointer outline-none focus-visible:stroke-3 focus-visible:stroke-primary-600';

export const ToothGroup = ({ toothId, control, className, ...props }: ToothGroupProps) => {
  const { testID, ...spoken } = control ?? {};
  return (
    <g
      data-tooth={toothId}
      data-testid={testID}
      tabIndex={control && -1}
      className={`${className} ${control ? CONTROL : ''}`}
      {...(spoken as object)}
      {...props}
    />
  );
};
