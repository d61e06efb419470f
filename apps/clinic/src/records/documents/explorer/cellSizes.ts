/** How wide a document's cell may be chosen to be, in pixels. */
export const MIN_CELL_PX = 88;
/** Stored thumbnails are as wide: the largest cell shows them sharp. */
export const MAX_CELL_PX = 220;

export const EXPLORER_DEFAULTS = { viewMode: 'grid', cellSize: 112 } as const;
