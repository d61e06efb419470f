/*
 * Translates between animated numbers and the plain `Zoom` and `Sizes` that the geometry works
 * with. Reading takes a snapshot; writing replaces scale and position together, at once or by a
 * glide. Nothing is clamped here, so a caller must pass a zoom that is already within its limits.
 */
import { glideTo, type MovingNumber } from '#/components/moving/movingNumber';
import type { Sizes, Zoom } from './zoom';

/** The zoom and sizes of one picture as animated numbers. */
export type ZoomNumbers = Readonly<Record<keyof Zoom | keyof Sizes, MovingNumber>>;

export const readZoom = ({ s, x, y }: ZoomNumbers): Zoom => {
  'worklet';
  return { s: s.get(), x: x.get(), y: y.get() };
};

export const readSizes = ({ w, h, natW, natH }: ZoomNumbers): Sizes => {
  'worklet';
  return { w: w.get(), h: h.get(), natW: natW.get(), natH: natH.get() };
};

export const setZoom = (numbers: ZoomNumbers, zoom: Zoom) => {
  'worklet';
  numbers.s.set(zoom.s);
  numbers.x.set(zoom.x);
  numbers.y.set(zoom.y);
};

export const glideToZoom = (numbers: ZoomNumbers, zoom: Zoom) => {
  'worklet';
  glideTo(numbers.s, zoom.s);
  glideTo(numbers.x, zoom.x);
  glideTo(numbers.y, zoom.y);
};
