/** The geometry of a zoomed picture. All functions are worklets: on phones, each frame of a gesture calls them. */

/** At this scale, the whole picture fits into its box. */
export const MIN_SCALE = 1;
export const MAX_SCALE = 8;
export const DOUBLE_TAP_SCALE = 2.5;
/** The share of the box's width at either side from which a drag turns the page, even if the picture is zoomed. */
export const EDGE_FRACTION = 0.1;
export const ZOOM_STEP = 1.5;
/** How long each tap of a double tap may take, and the pause between them. */
export const DOUBLE_TAP_MS = 300;

export type Point = { x: number; y: number };
/** `s` is the scale; `x` and `y` are the distance of the picture's middle from that of its box. */
export type Zoom = Point & { s: number };
/** The size of the box, and the natural size of the picture; 0 until known. */
export type Sizes = { w: number; h: number; natW: number; natH: number };

export const FITTED: Zoom = { s: MIN_SCALE, x: 0, y: 0 };

const clamp = (value: number, least: number, most: number) => {
  'worklet';
  return Math.min(Math.max(value, least), most);
};

/** How far the picture can be moved from the middle: as far as it is larger than its box. */
export const maxTranslate = (w: number, h: number, natW: number, natH: number, s: number) => {
  'worklet';
  const fit = natW > 0 && natH > 0 && w > 0 && h > 0 ? Math.min(w / natW, h / natH) : 0;
  const [width, height] = fit ? [natW * fit, natH * fit] : [w, h];
  return { maxX: Math.max(0, (width * s - w) / 2), maxY: Math.max(0, (height * s - h) / 2) };
};

export const clampZoom = ({ w, h, natW, natH }: Sizes, { s, x, y }: Zoom): Zoom => {
  'worklet';
  const { maxX, maxY } = maxTranslate(w, h, natW, natH, s);
  return { s, x: clamp(x, -maxX, maxX), y: clamp(y, -maxY, maxY) };
};

/** Zooms such that the point at `from` comes to lie at `to`; both are counted from the middle of the box. */
export const zoomAt = (sizes: Sizes, zoom: Zoom, scale: number, from: Point, to = from): Zoom => {
  'worklet';
  const s = clamp(scale, MIN_SCALE, MAX_SCALE);
  const growth = s / zoom.s;
  return clampZoom(sizes, { s, x: to.x - (from.x - zoom.x) * growth, y: to.y - (from.y - zoom.y) * growth });
};

export const zoomByDoubleTap = (sizes: Sizes, zoom: Zoom, at: Point): Zoom => {
  'worklet';
  return zoom.s > MIN_SCALE ? FITTED : zoomAt(sizes, zoom, DOUBLE_TAP_SCALE, at);
};

/** Whether a drag that starts at `x`, counted from the middle of the box, turns the page. */
export const isPageDrag = ({ w }: Sizes, { s }: Zoom, x: number) => {
  'worklet';
  return s <= MIN_SCALE || Math.abs(x) > w * (0.5 - EDGE_FRACTION);
};
