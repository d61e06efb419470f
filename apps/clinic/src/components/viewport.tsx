import { useValue } from '@legendapp/state/react';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { isMouseDrivenUi$ } from '../library/theme/scaling';

/** Widths from which a layout has room for more, in pixels: the same as the prefixes of the style classes. */
const BREAKPOINTS = { sm: 640, md: 768, lg: 1024, xl: 1280, '2xl': 1536 } as const;
export type Breakpoint = keyof typeof BREAKPOINTS;

type Size = { width: number; height: number };
const ViewportContext = createContext<Size | null>(null);

/** Makes the screens beneath it believe that their panel is the whole window. */
export function ViewportProvider({ width, height, children }: Size & { children: ReactNode }) {
  const size = useMemo(() => ({ width, height }), [width, height]);
  return <ViewportContext.Provider value={size}>{children}</ViewportContext.Provider>;
}

export const useViewport = (): Size => {
  const window = useWindowDimensions();
  return useContext(ViewportContext) ?? window;
};

export const useIsAtLeast = (breakpoint: Breakpoint) => useViewport().width >= BREAKPOINTS[breakpoint];

const ASCENDING = Object.keys(BREAKPOINTS) as Breakpoint[];

/** The widest breakpoint that the viewport reaches; "sm" also for narrower ones. */
export const useBreakpoint = (): Breakpoint => {
  const { width } = useViewport();
  return ASCENDING.findLast((breakpoint) => width >= BREAKPOINTS[breakpoint]) ?? 'sm';
};

/** The layout of a phone: one panel at a time, sheets in place of dialogs. */
export const useIsMobile = () => !useIsAtLeast('md');

/** Driven by fingers: nothing hovers, and targets must be large. */
export const useIsTouch = () => !useValue(isMouseDrivenUi$);

/** Whether many columns fit beside another list. On touch screens letters are larger, and amounts would break in two. */
export const useHasRoomForColumns = () => useIsAtLeast(useIsTouch() ? '2xl' : 'xl');

const LOW = 480;

/**
 * Whether height is scarce: on a phone that lies on its side, or in a computer's window at 400% zoom. An upright phone
 * is as low only while its keyboard is open, and doesn't count.
 */
export const useIsLow = () => {
  const { width, height } = useViewport();
  const isTouch = useIsTouch();
  return height < LOW && (width >= BREAKPOINTS.sm || !isTouch);
};
