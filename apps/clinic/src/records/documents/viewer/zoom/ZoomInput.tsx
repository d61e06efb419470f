/*
 * Turns touch gestures into changes of the shared zoom numbers. Double tap, pinch and pan each
 * read the current zoom, let the functions of `zoom` compute the next one, and write it back on
 * the UI thread; only results that React needs, the zoomed state and a finished page drag, are
 * scheduled on the JS thread. Pinch and pan run simultaneously and share `start`, so `isPinching`
 * keeps the pan from writing during a pinch.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { OnPageDrag } from '../ViewerProps';
import {
  clampZoom,
  DOUBLE_TAP_MS,
  FITTED,
  isPageDrag,
  MIN_SCALE,
  type Point,
  type Zoom,
  zoomAt,
  zoomByDoubleTap,
} from './zoom';
import { glideToZoom, readSizes, readZoom, setZoom, type ZoomNumbers } from './zoomNumbers';

export type ZoomInputProps = {
  numbers: ZoomNumbers;
  isZoomed: boolean;
  /** Called when a gesture is over. */
  onZoomed: (isZoomed: boolean) => void;
  onPageDrag?: OnPageDrag;
  testID?: string;
  children: ReactNode;
};

/** A finger that moves further isn't tapping. */
const TAP_REACH = 12;

/** The box of a picture that fingers zoom and move, on phones. Drags on an unzoomed picture are left to the pages. */
export function ZoomInput({ numbers, isZoomed, onZoomed, onPageDrag = () => {}, ...props }: ZoomInputProps) {
  // Snapshot taken when a pinch or pan begins. Updates are computed from it and not from the
  // previous frame, because the gesture reports its scale and translation as totals since its
  // start.
  const start = useSharedValue<{ zoom: Zoom; at: Point; isPage: boolean }>({
    zoom: FITTED,
    at: { x: 0, y: 0 },
    isPage: false,
  });
  const isPinching = useSharedValue(false);

  // Gestures report positions from the top left corner, while the zoom functions count from the
  // middle: in a box 400 wide, an x of 300 becomes 100.
  const fromMiddle = (x: number, y: number): Point => {
    'worklet';
    return { x: x - numbers.w.get() / 2, y: y - numbers.h.get() / 2 };
  };
  const glide = (zoom: Zoom) => {
    'worklet';
    glideToZoom(numbers, zoom);
    scheduleOnRN(onZoomed, zoom.s > MIN_SCALE);
  };

  const doubleTap = Gesture.Tap()
    .numberOfTaps(2)
    .maxDuration(DOUBLE_TAP_MS)
    .maxDelay(DOUBLE_TAP_MS)
    .maxDistance(TAP_REACH)
    .onEnd(({ x, y }, isDone) => {
      if (isDone) glide(zoomByDoubleTap(readSizes(numbers), readZoom(numbers), fromMiddle(x, y)));
    });

  const pinch = Gesture.Pinch()
    .onStart(({ focalX, focalY }) => {
      isPinching.set(true);
      start.set({ zoom: readZoom(numbers), at: fromMiddle(focalX, focalY), isPage: false });
    })
    .onUpdate(({ scale, focalX, focalY }) => {
      const { zoom, at } = start.get();
      setZoom(numbers, zoomAt(readSizes(numbers), zoom, zoom.s * scale, at, fromMiddle(focalX, focalY)));
    })
    .onEnd(() => {
      const zoom = readZoom(numbers);
      // `zoomAt` never goes below `MIN_SCALE`, so pinching further in ends exactly there, and the
      // picture is reported as unzoomed.
      if (zoom.s <= MIN_SCALE) glide(FITTED);
      else scheduleOnRN(onZoomed, true);
    })
    .onFinalize(() => isPinching.set(false));

  const pan = Gesture.Pan()
    .enabled(isZoomed)
    .maxPointers(1)
    .onStart(({ x, y }) => {
      const at = fromMiddle(x, y);
      const zoom = readZoom(numbers);
      start.set({ zoom, at, isPage: isPageDrag(readSizes(numbers), zoom, at.x) });
    })
    .onUpdate(({ translationX, translationY }) => {
      if (isPinching.get()) return;
      const { zoom, isPage } = start.get();
      const x = zoom.x + translationX;
      // A page drag moves the picture past its border on purpose, so this x isn't clamped, and y
      // stays as it is.
      if (isPage) numbers.x.set(x);
      else setZoom(numbers, clampZoom(readSizes(numbers), { s: zoom.s, x, y: zoom.y + translationY }));
    })
    .onEnd(({ translationX, velocityX }, isDone) => {
      const { zoom, isPage } = start.get();
      // An ordinary pan is already clamped and stays where it was left. A page drag glides back to
      // where it began, even when cancelled, but only a completed one is reported.
      if (isPinching.get() || !isPage) return;
      glideToZoom(numbers, zoom);
      if (isDone) scheduleOnRN(onPageDrag, 'end', translationX, velocityX);
    });

  return (
    <GestureDetector gesture={Gesture.Exclusive(doubleTap, Gesture.Simultaneous(pinch, pan))}>
      <View
        {...props}
        collapsable={false}
        className="h-full w-full overflow-hidden"
        onLayout={({ nativeEvent: { layout } }) => {
          numbers.w.set(layout.width);
          numbers.h.set(layout.height);
        }}
      />
    </GestureDetector>
  );
}
