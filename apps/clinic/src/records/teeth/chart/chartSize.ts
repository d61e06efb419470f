/** In the units of the drawing. Apart from it, so that its room is kept while it is still to come. */
export const CHART_SIZE = { width: 289, height: 358 };
