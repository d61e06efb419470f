import { Gesture, type GestureTouchEvent, PointerType } from 'react-native-gesture-handler';
import type { GridPointer } from '../calendarState';
import type { GridListener } from './gridInput.types';
import { dragDistance, HOLD_MS, PRESS_DISTANCE } from './pressLimits';

type PointerPosition = { x: number; y: number; absoluteX: number; absoluteY: number };

const pointers: Partial<Record<PointerType, GridPointer>> = {
  [PointerType.MOUSE]: 'mouse',
  [PointerType.STYLUS]: 'pen',
};

/** What is done by hand to a box that is scrolled by `scrollY`. */
export const createGestures = (listener: GridListener, scrollY: () => number) => {
  let pointer: GridPointer = 'touch';
  let start: PointerPosition = { x: 0, y: 0, absoluteX: 0, absoluteY: 0 };
  /** While the grid scrolls under a finger, only the place in the window is sure. */
  let corner = { x: 0, y: 0 };
  let pressedAt = 0;
  let isDragging = false;
  /** It stays where the fingers came down: the grid that grows under them moves their place in it. */
  let pinched = { x: 0, y: 0 };

  const from = ({ absoluteX, absoluteY }: Pick<PointerPosition, 'absoluteX' | 'absoluteY'>) => ({
    x: absoluteX - corner.x,
    y: absoluteY - corner.y,
  });
  const distance = (now: PointerPosition) =>
    Math.hypot(now.absoluteX - start.absoluteX, now.absoluteY - start.absoluteY);

  const touchDown = ({ allTouches: [touch], pointerType }: GestureTouchEvent) => {
    if (!touch) return;
    start = touch;
    corner = { x: touch.absoluteX - touch.x, y: touch.absoluteY - touch.y + scrollY() };
    pointer = pointers[pointerType] ?? 'touch';
    pressedAt = Date.now();
  };

  const drag = () =>
    Gesture.Pan()
      .runOnJS(true)
      .maxPointers(1)
      .onUpdate((event) => {
        if (isDragging) listener.drag(from(event));
      })
      .onEnd((event, isFinished) => {
        if (!isDragging) return;
        isDragging = false;
        // It is told of one that was cut short, too.
        if (isFinished) listener.drop(from(event));
        else listener.cancel();
      });
  const pick = () => {
    isDragging = listener.pick(from(start), pointer) !== null;
  };

  /** A mouse drags at once, and so does a finger on a handle. */
  const direct = drag()
    .manualActivation(true)
    .onTouchesDown((event, gesture) => {
      if (event.numberOfTouches === 1) touchDown(event);
      const isDirect = event.numberOfTouches === 1 && (pointer === 'mouse' || listener.isHandle(from(start)));
      if (!isDirect) gesture.fail();
    })
    .onTouchesMove(({ allTouches: [touch] }, gesture) => {
      if (touch && distance(touch) >= dragDistance(pointer)) gesture.activate();
    })
    .onStart(pick);

  const held = drag()
    .activateAfterLongPress(HOLD_MS)
    .onStart(() => {
      if (listener.hold(from(start), { x: start.absoluteX, y: start.absoluteY })) pick();
    });

  const swipe = Gesture.Pan()
    .runOnJS(true)
    .maxPointers(1)
    .activeOffsetX([-PRESS_DISTANCE, PRESS_DISTANCE])
    .failOffsetY([-PRESS_DISTANCE, PRESS_DISTANCE])
    .onUpdate(({ translationX }) => listener.swipe(translationX))
    .onEnd(({ velocityX }, isFinished) => listener.release(isFinished ? velocityX : 0));

  const pinch = Gesture.Pinch()
    .runOnJS(true)
    .onStart(({ focalX, focalY }) => {
      pinched = { x: focalX, y: focalY - scrollY() };
    })
    .onUpdate(({ scale }) => listener.pinch(scale, pinched))
    .onEnd(() => listener.pinchEnd());

  return {
    gestures: Gesture.Race(direct, pinch, held, swipe),
    press: () => {
      if (Date.now() - pressedAt < HOLD_MS) listener.tap(from(start), pointer);
    },
  };
};
