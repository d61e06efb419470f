import { useEffect, useMemo, useState } from 'react';
import { useMovingNumber } from '#/components/moving/movingNumber';
import { type GalleryCommand, IDLE_KEY_STATE, useGalleryControl } from './galleryControl';
import { clampZoom, MIN_SCALE, ZOOM_STEP, type Zoom, zoomAt } from './zoom';
import { glideToZoom, readSizes, readZoom, type ZoomNumbers } from './zoomNumbers';

/** The share of the box by which one press of an arrow key moves the view. */
const PAN_STEP = 0.2;
const MIDDLE = { x: 0, y: 0 };
const steps = { in: ZOOM_STEP, out: 1 / ZOOM_STEP, reset: 0 };

const follow = (numbers: ZoomNumbers, command: GalleryCommand): Zoom => {
  const zoom = readZoom(numbers);
  const sizes = readSizes(numbers);
  if (command.type === 'zoom') return zoomAt(sizes, zoom, zoom.s * steps[command.dir], MIDDLE);
  const x = zoom.x - command.x * PAN_STEP * sizes.w;
  return clampZoom(sizes, { s: zoom.s, x, y: zoom.y - command.y * PAN_STEP * sizes.h });
};

/**
 * The zoom of one picture, which stays when a better copy of it arrives. On the shown page, it also follows the
 * gallery's buttons and keys.
 */
export const useZoom = (active: boolean) => {
  const s = useMovingNumber(MIN_SCALE);
  const x = useMovingNumber(0);
  const y = useMovingNumber(0);
  const w = useMovingNumber(0);
  const h = useMovingNumber(0);
  const natW = useMovingNumber(0);
  const natH = useMovingNumber(0);
  const numbers = useMemo(() => ({ s, x, y, w, h, natW, natH }), [s, x, y, w, h, natW, natH]);
  const [isZoomed, setIsZoomed] = useState(false);
  const control = useGalleryControl();

  useEffect(() => {
    if (!active || !control) return;
    return control.subscribe((command) => {
      const next = follow(numbers, command);
      glideToZoom(numbers, next);
      setIsZoomed(next.s > MIN_SCALE);
    });
  }, [active, control, numbers]);

  useEffect(() => {
    if (!active || !control) return;
    control.report({ isZoomed, handlesHorizontal: isZoomed, handlesVertical: isZoomed });
    return () => control.report(IDLE_KEY_STATE);
  }, [active, control, isZoomed]);

  return { numbers, isZoomed, setIsZoomed };
};
