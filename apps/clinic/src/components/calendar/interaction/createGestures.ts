import { createContext } from 'react';
import { Gesture, type GestureTouchEvent, type PanGesture } from 'react-native-gesture-handler';
import type { GridListener } from './gridInput.types';
import { HOLD_MS, PRESS_DISTANCE } from './pressLimits';

/** Less than the 8 points after which Android scrolls the view around a handle, and takes over the finger. */
const PULL_DISTANCE = 6;

/**
 * The gestures on a phone's grid, which is scrolled by `scrollY`. A tablet's mouse counts as a finger.
 *
 * The system recognises them by itself: only worklets could still steer a gesture that has begun, and these can't call
 * the listener.
 */
export const createGestures = (listener: GridListener, scrollY: () => number) => {
  // One object, since the worklet compiler copies plain variables into each callback.
  const hand = {
    start: { x: 0, y: 0, absoluteX: 0, absoluteY: 0 },
    /** The window position of the grid's upper left corner. Positions in the grid are wrong while it scrolls. */
    corner: { x: 0, y: 0 },
    pressedAt: 0,
    isDragging: false,
    /** The gesture of the handle by which a finger drags; undefined after a long press. */
    pull: undefined as PanGesture | undefined,
    /** The centre of a pinch at its start: the grid that grows under the fingers changes their position in it. */
    pinched: { x: 0, y: 0 },
  };

  const from = ({ absoluteX, absoluteY }: { absoluteX: number; absoluteY: number }) => ({
    x: absoluteX - hand.corner.x,
    y: absoluteY - hand.corner.y,
  });

  const touchDown = ({ allTouches: [touch], numberOfTouches }: GestureTouchEvent) => {
    if (!touch || numberOfTouches > 1) return;
    hand.start = touch;
    hand.corner = { x: touch.absoluteX - touch.x, y: touch.absoluteY - touch.y + scrollY() };
    hand.pressedAt = Date.now();
    listener.down();
  };

  const pick = (pull?: PanGesture) => {
    hand.pull = pull;
    hand.isDragging = listener.pick(from(hand.start), 'touch') !== null;
  };
  const cancelDrag = () => {
    if (hand.isDragging) listener.cancel();
    hand.isDragging = false;
  };
  const drag = () =>
    Gesture.Pan()
      .runOnJS(true)
      .maxPointers(1)
      .onUpdate((event) => {
        if (hand.isDragging) listener.drag(from(event));
      })
      .onEnd((event, isFinished) => {
        // `onEnd` is also called for a cancelled gesture.
        if (!isFinished) return cancelDrag();
        if (hand.isDragging) listener.drop(from(event));
        hand.isDragging = false;
      });

  const held = drag()
    .activateAfterLongPress(HOLD_MS)
    .onTouchesDown(touchDown)
    .onStart(() => {
      const at = from(hand.start);
      if (listener.isHandle(at) || listener.hold(at, { x: hand.start.absoluteX, y: hand.start.absoluteY })) pick();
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
      hand.pinched = { x: focalX, y: focalY - scrollY() };
    })
    .onUpdate(({ scale }) => listener.pinch(scale, hand.pinched))
    .onEnd(() => listener.pinchEnd());

  return {
    gestures: Gesture.Race(pinch, held, swipe),
    /** Creates the gesture of one handle: there a finger drags as soon as it moves. */
    createPull: () => {
      const gesture: PanGesture = drag()
        .minDistance(PULL_DISTANCE)
        .onStart(() => pick(gesture));
      /** Call it when the handle is unmounted, as when a colleague deletes its block: `onEnd` isn't called then. */
      const letGo = () => {
        if (hand.pull === gesture) cancelDrag();
      };
      return { gesture, letGo };
    },
    press: () => {
      if (Date.now() - hand.pressedAt < HOLD_MS) listener.tap(from(hand.start), 'touch');
    },
  };
};

export const GridGesturesContext = createContext<ReturnType<typeof createGestures> | null>(null);
