/*
 * Writes the result of `motion` straight into the element's style whenever a followed number
 * changes, without a render.
 */
import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { View } from 'react-native';
import type { Moving as MovingOnPhones } from './Moving';
import type { MovingNumber } from './movingNumber.web';

type Props = Omit<ComponentProps<typeof MovingOnPhones>, 'by' | 'and'> & { by: MovingNumber; and?: MovingNumber };

/** A box that follows one or two moving numbers. */
export function Moving({ by, and = by, motion, ...props }: Props) {
  const box = useRef<View>(null);
  // A layout effect sets the first position before the browser paints. It runs again for a new
  // `motion`, so a function created in each render follows the numbers anew each time.
  useLayoutEffect(() => {
    const { style } = box.current as unknown as HTMLElement;
    const move = () => {
      const { opacity = 1, x = 0, y = 0, scaleX = 1, scaleY = 1, height } = motion(by.get(), and.get());
      style.opacity = String(opacity);
      // `visibility` also keeps the keyboard from focusing invisible controls.
      style.visibility = opacity === 0 ? 'hidden' : '';
      style.transform = `translate(${x}px, ${y}px) scale(${scaleX}, ${scaleY})`;
      if (height !== undefined) style.height = `${height}px`;
    };
    move();
    // With one number both calls add the same function, which its set of followers keeps once.
    const stops = [by.follow(move), and.follow(move)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [by, and, motion]);
  return <View ref={box} {...props} />;
}
