import { createContext } from 'react';
import { Gesture, type GestureTouchEvent, type PanGesture } from 'react-native-gesture-handler';
import type { GridListener } from './gridInput.types';
import { HOLD_MS, PRESS_DISTANCE } from './pressLimits';

/** Less than the 8 points after which Android scrolls what lies around a handle, and takes the finger for that. */
const PULL_DISTANCE = 6;

/**
 * What is done by hand to a box that is scrolled by `scrollY`. A mouse on a tablet counts as a finger.
 *
 * The system recognises all of it by itself: only code on its own thread could still steer a gesture that has begun, and
 * that code can't ask the listener.
 */
export const createGestures = (listener: GridListener, scrollY: () => number) => {
  // In one object, since the compiler gives each callback a copy of the variables that it names.
  const hand = {
    start: { x: 0, y: 0, absoluteX: 0, absoluteY: 0 },
    /** While the grid scrolls under a finger, only the place in the window is sure. */
    corner: { x: 0, y: 0 },
    pressedAt: 0,
    isDragging: false,
    /** The handle by which a finger drags, unless it rested first. */
    pull: undefined as PanGesture | undefined,
    /** It stays where the fingers came down: the grid that grows under them moves their place in it. */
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
        // It is told of one that was cut short, too.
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
    /** For each handle one of its own: from there a finger drags as soon as it sets out. */
    createPull: () => {
      const gesture: PanGesture = drag()
        .minDistance(PULL_DISTANCE)
        .onStart(() => pick(gesture));
      /** For a handle that goes, as when a colleague deletes its block: nobody is told how that drag ends. */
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
