import { useRef } from 'react';
import type { GestureResponderEvent, GestureResponderHandlers, View } from 'react-native';

/** A place on a control, from its upper left corner, and how large the control is. */
export type DragPlace = {
  x: number;
  y: number;
  width: number;
  height: number;
  /** The finger or mouse has not moved since the press. */
  isTap: boolean;
};

const DECIDES_AFTER_PX = 4;

type Options = {
  isDisabled?: boolean;
  onFollow: (place: DragPlace) => void;
  onFinish?: () => void;
  /** The page began to scroll, or something else took over. */
  onCancel?: () => void;
};

// In browsers the event has a `type`, which React Native's types don't know.
const isOfMouse = ({ nativeEvent }: GestureResponderEvent) => (nativeEvent as { type?: string }).type === 'mousedown';

/**
 * For a control that a tap or a drag sets, on a page that scrolls: a finger that sets out upwards or downwards
 * scrolls the page, unless it began at the control's handle.
 *
 *     <View ref={ref} className="touch-pan-y" {...area}>
 *       <View className="touch-none" {...handle} />
 *     </View>
 */
export const useDrag = ({ isDisabled = false, onFollow, onFinish, onCancel }: Options) => {
  const ref = useRef<View>(null);
  const start = useRef({ pageX: 0, pageY: 0 });
  /** False once the finger scrolls the page instead; undefined until that is decided. */
  const isFollowing = useRef<boolean>(undefined);
  const isTap = useRef(true);

  const follow = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent, onFollowed?: () => void) =>
    ref.current?.measureInWindow((left, top, width, height) => {
      // The control was unmounted meanwhile.
      if (width === 0) return;
      onFollow({ x: pageX - left, y: pageY - top, width, height, isTap: isTap.current });
      onFollowed?.();
    });

  const handlers = (isHandle: boolean): GestureResponderHandlers => ({
    onStartShouldSetResponder: () => !isDisabled,
    onResponderTerminationRequest: () => !isFollowing.current,
    onResponderGrant: (event) => {
      start.current = event.nativeEvent;
      isTap.current = true;
      isFollowing.current = isHandle || isOfMouse(event) || undefined;
      if (isFollowing.current) follow(event);
      // On phones this keeps the page from scrolling.
      return isHandle;
    },
    onResponderMove: (event) => {
      const across = Math.abs(event.nativeEvent.pageX - start.current.pageX);
      const along = Math.abs(event.nativeEvent.pageY - start.current.pageY);
      if (Math.max(across, along) > DECIDES_AFTER_PX) {
        isTap.current = false;
        isFollowing.current ??= across > along;
      }
      if (isFollowing.current) follow(event);
    },
    onResponderRelease: (event) => {
      if (isFollowing.current === false) return;
      // Cancels the browser's click after a tap, which would hit the page beneath if the tap closes a layer.
      if (isTap.current) event.preventDefault();
      follow(event, onFinish);
    },
    onResponderTerminate: onCancel,
  });
  return { ref, area: handlers(false), handle: handlers(true) };
};
