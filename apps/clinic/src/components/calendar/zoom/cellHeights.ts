/** Heights of the grid's rows, in points. Each zoom level is `ZOOM_STEP` higher than the one before. */
export const DEFAULT_ZOOM_CELL_HEIGHT = 25;
const ZOOM_STEP = 2.5;
export const MIN_ZOOM_CELL_HEIGHT = 18;
export const MAX_ZOOM_CELL_HEIGHT = 120;

/** Stands for the height at which the shown hours fit into the viewport. */
export const FIT_CELL_HEIGHT = 0;
/** A height that is at most this many times the fitting one counts as fitting. */
const FIT_TOLERANCE = 1.02;

export const isFitCellHeight = (height: number) => height <= 0;

export const heightFromZoomLevel = (level: number) => DEFAULT_ZOOM_CELL_HEIGHT + ZOOM_STEP * level;

const levelOf = (height: number) => (height - DEFAULT_ZOOM_CELL_HEIGHT) / ZOOM_STEP;

export const zoomLevelFromHeight = (height: number) => Math.round(levelOf(height));

// `fitHeight` is 0 until the viewport has been measured.
const isAboutFit = (height: number, fitHeight: number) => fitHeight > 0 && height <= fitHeight * FIT_TOLERANCE;

/** The height with which rows are drawn: the grid is at least as high as its viewport. */
export const renderedCellHeight = (storedHeight: number, fitHeight: number) => {
  if (isFitCellHeight(storedHeight)) return fitHeight > 0 ? fitHeight : DEFAULT_ZOOM_CELL_HEIGHT;
  return Math.min(Math.max(storedHeight, fitHeight), MAX_ZOOM_CELL_HEIGHT);
};

/** The height to store after a pinch. */
export const settledCellHeight = (height: number, fitHeight: number) =>
  isAboutFit(height, fitHeight) ? FIT_CELL_HEIGHT : Math.min(height, MAX_ZOOM_CELL_HEIGHT);

export const zoomInTarget = (shownHeight: number) =>
  Math.min(heightFromZoomLevel(Math.floor(levelOf(shownHeight)) + 1), MAX_ZOOM_CELL_HEIGHT);

export const zoomOutTarget = (shownHeight: number, fitHeight: number) => {
  const height = heightFromZoomLevel(Math.ceil(levelOf(shownHeight)) - 1);
  return isAboutFit(height, fitHeight) || height <= 0 ? FIT_CELL_HEIGHT : height;
};
