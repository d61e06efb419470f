/** The range from which users choose the width of the grid's cells, in pixels. */
export const MIN_CELL_PX = 88;
/** Thumbnails are stored in this width, so that even the largest cells don't enlarge them. */
export const MAX_CELL_PX = 220;

export const EXPLORER_DEFAULTS = { viewMode: 'grid', cellSize: 112 } as const;
